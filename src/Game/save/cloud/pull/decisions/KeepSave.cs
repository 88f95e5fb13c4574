/// <summary>This device has the newest save.</summary>
public sealed class KeepSave : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    public override PullEnd Carry(PulledSave pulled)
    {
        bool isInRun = pulled.Facts.HasRun;
        // During a run the numbers wait: isSettled also lets the count of cleared stages rise, and
        // that needs a save that stays with no run.
        if (!isInRun)
            pulled.TakeNumbers(isSettled: true);
        pulled.Own();
        return !isInRun && pulled.HasOpenedMore ? PullEnd.KeptWithNews : PullEnd.Kept;
    }

    public override GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here) => null;
}
