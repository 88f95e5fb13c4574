/// <summary>
/// The run here may be over soon, and then the other save is needed after all. Either it has ended on another device,
/// and the next floor or the next start ends it here, too; or the player is still asked whether it goes on.
/// <see cref="GameCloudSaveAdapter.TakeSkipped"/> fetches the other save again as soon as that is known.
/// </summary>
public sealed class SkipCopyForNow : PullDecision
{
    public override bool Replaces(PulledSave pulled) => false;

    /// <summary>The other save isn't marked as seen, so the server keeps it and sends it again.</summary>
    public override PullEnd Carry(PulledSave pulled)
    {
        // Into the run or camp that is played: the run in the file may be gone soon.
        GainsMerge.Merge(pulled.There, pulled.Save.CurrentGameData);
        pulled.Own();
        return PullEnd.Skipped;
    }

    public override GameSaveData? JoinForServer(PulledSave pulled, GameSaveData here) => null;
}
