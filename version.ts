/** The client's version. It names the folder of the web root that holds the client's files. */
export const version = '9.0.0833'
