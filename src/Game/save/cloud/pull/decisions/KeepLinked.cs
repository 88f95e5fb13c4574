using OutGame.Auth;

/// <summary>The save stays: it is the same player, who was a guest and has got a login.</summary>
public sealed class KeepLinked : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled)
    {
        LinkedSave.KeepNone();
        pulled.Own();
        return PullEnd.Kept;
    }

    public override GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here) => null;
}
