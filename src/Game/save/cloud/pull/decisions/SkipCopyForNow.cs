/// <summary>
/// The run that goes on here has ended on another device. The next floor or the next start ends it here, too. Then the
/// other save is needed, since it holds what was bought after that run.
/// </summary>
public sealed class SkipCopyForNow : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    /// <summary>The other save isn't marked as seen, so the server keeps it and sends it again.</summary>
    public override PullEnd Carry(PulledSave pulled)
    {
        GainsMerge.Merge(pulled.There, pulled.Save.CurrentGameData);
        pulled.Own();
        return PullEnd.Skipped;
    }

    public override GameSaveData? JoinForServer(PulledSave pulled) => null;
}
