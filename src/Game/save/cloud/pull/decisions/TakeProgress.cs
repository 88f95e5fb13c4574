/// <summary>
/// The server has no save of this account, so that begins here with how far the server says that the player has come.
/// </summary>
public sealed class TakeProgress : PullDecision
{
    /// <summary>A new player's first game goes on meanwhile.</summary>
    public override bool Replaces(PulledSave pulled) => pulled.IsStrangers;

    public override PullEnd Carry(PulledSave pulled)
    {
        pulled.PutStrangersAside();
        return pulled.Establish();
    }

    public override GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here) => null;
}
