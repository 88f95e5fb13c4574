/// <summary>In a game that has all its managers. Tests of single parts bring only those that they need.</summary>
public sealed class ManagerList;
