/// <summary>The player wants an account back that is empty. The save here stays as it is.</summary>
public sealed class RefuseEmpty : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled) => PullEnd.Refused;

    public override GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here) => null;
}
