/// <summary>
/// Present in a game that has all its managers. It is missing in tests of single parts, which bring only the managers
/// that they need.
/// </summary>
public sealed class ManagerList;
