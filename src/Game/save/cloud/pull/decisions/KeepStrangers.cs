using Engine;

/// <summary>
/// Nobody can tell what this account has, and the save here is another player's or nobody's. It stays as it is. The
/// title lets nobody in with it, since it doesn't become this player's.
/// </summary>
public sealed class KeepStrangers : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled)
    {
        Log.Warning("[save] the save here isn't this player's and stays: nobody can tell what he has");
        return PullEnd.Kept;
    }

    public override GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here) => null;
}
