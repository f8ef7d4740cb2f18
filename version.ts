/** The client's version, which is also the name of the folder with its files. */
export const version = '9.0.0833'
