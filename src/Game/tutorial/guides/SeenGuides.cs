/// <summary>
/// Which guides each account has seen to their end, or skipped. One that was interrupted comes again.
/// </summary>
public sealed class SeenGuides(SaveLoadDataManager save)
{
    /// <summary>The account that is signed in, or else the one that owns the save.</summary>
    public string Owner => save.Identity.Owner;

    public StageGuideOutcome Of(string? guideId) =>
        StageGuideRecords.Resolve(save.Local.stageGuideRecords, guideId, Owner);

    /// <param name="expectedOwner">
    /// The account for which the guide began. If another one has signed in since, nothing is recorded. Null or empty
    /// for the present account.
    /// </param>
    public bool Record(string? guideId, StageGuideOutcome outcome, string? expectedOwner)
    {
        bool isForOther = !string.IsNullOrEmpty(expectedOwner) && expectedOwner != Owner;
        if (!save.CanSave || isForOther)
            return false;
        if (!StageGuideRecords.Upsert(save.Local.stageGuideRecords, guideId, Owner, outcome))
            return false;
        save.SaveGame();
        return true;
    }
}
