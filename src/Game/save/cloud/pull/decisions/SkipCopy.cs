/// <summary>
/// The server has another device's save, but the run that is in progress here, or has ended here, counts more. Only
/// what was won there is brought along. If the player gives up that run when he is asked about it,
/// <see cref="GameCloudSaveAdapter.TakeSkipped"/> fetches the other save after all.
/// </summary>
public sealed class SkipCopy : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled)
    {
        // If a run waits for the player's answer, that is the one which stays.
        Join(pulled, pulled.Save.Checkpoints.ToKeep());
        // The server has refused the last copy from here. Now it takes one in place of the other save.
        pulled.Save.Copies.Want();
        pulled.Own();
        return PullEnd.Skipped;
    }

    public override GameSaveData JoinForServer(PulledSave pulled) => Join(pulled, pulled.Save.CreateGameDataSnapshot());

    static GameSaveData Join(PulledSave pulled, GameSaveData here)
    {
        GameSaveData there = pulled.There;
        ReadyGoods.DropUsed(here.activeRun, new Handover(here, there).Camp);
        // Otherwise what he buys here after this run would look older than the last run there, which has used up all.
        here.local.normalRunCount = Math.Max(here.local.normalRunCount, there.local.normalRunCount);
        here.local.runCount = Math.Max(here.local.runCount, there.local.runCount);
        GainsMerge.Merge(there, here);
        pulled.MarkSeen(here);
        return here;
    }
}
