using Engine;

/// <summary>
/// The server can't be reached, and the save here is another player's. It stays until somebody can tell what this
/// account has.
/// </summary>
public sealed class KeepStrangers : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled)
    {
        Log.Warning("[save] another player's save stays: nobody can tell what this account has");
        return PullEnd.Kept;
    }

    public override GameSaveData? JoinForServer(PulledSave pulled) => null;
}
