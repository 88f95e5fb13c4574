/// <summary>
/// The server has another device's save, but the run that is in progress here, or has ended here, counts more. Only
/// what was won there is brought along, and what lies ready for the next run.
/// </summary>
public sealed class SkipCopy : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled)
    {
        ReadyWithinGame.Spread(Join(pulled, pulled.Save.Checkpoints.ToKeep()).activeRun, pulled.Save);
        // The server has refused the last copy from here. Now it takes one in place of the other save.
        pulled.Save.Copies.Want();
        pulled.Own();
        return PullEnd.Skipped;
    }

    public override GameSaveData JoinForServer(PulledSave pulled, GameSaveData here) => Join(pulled, here);

    static GameSaveData Join(PulledSave pulled, GameSaveData here)
    {
        new SaveMerge(here, pulled.There).IntoHere();
        pulled.MarkSeen(here);
        return here;
    }
}
