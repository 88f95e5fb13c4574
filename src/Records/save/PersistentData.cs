/// <summary>Has no fields, but files and the server's copies hold the section.</summary>
public sealed class PersistentData;
