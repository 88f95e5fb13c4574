/// <summary>
/// All that is kept of one player, as it stands in the save and in the server's copy of it.
/// In this and every record below, the names, numbers and order of the public fields are the format of the file.
/// </summary>
public sealed class GameSaveData
{
    public int version = 1;
    public ServerAuthorityData server = new();
    public PersistentData persistent = new();
    public ActiveRunData activeRun = new();
    public LocalData local = new();
}
