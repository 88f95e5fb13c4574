/// <summary>Which guides each account has seen to their end, or skipped.</summary>
public static class StageGuideRecords
{
    /// <summary>
    /// A missing record, and one whose outcome isn't Completed or Skipped, both read as None.
    /// </summary>
    public static StageGuideOutcome Resolve(List<StageGuideRecordSave>? records, string? guideId, string? ownerUid) =>
        Find(records, guideId, ownerUid) is { outcome: var outcome } && StageGuidePolicy.IsPersistable(outcome)
            ? outcome
            : StageGuideOutcome.None;

    /// <summary>False when nothing has changed.</summary>
    public static bool Upsert(
        List<StageGuideRecordSave>? records,
        string? guideId,
        string? ownerUid,
        StageGuideOutcome outcome
    )
    {
        // Outcomes that don't count as seen are refused, so they can't overwrite a stored
        // Completed or Skipped.
        if (records is null || string.IsNullOrWhiteSpace(guideId) || !StageGuidePolicy.IsPersistable(outcome))
            return false;
        StageGuideRecordSave? known = Find(records, guideId, ownerUid);
        // SeenGuides saves the game only on true, so repeating the same outcome causes no write.
        // Skipped followed by Completed does change the record.
        if (known?.outcome == outcome)
            return false;
        if (known is null)
            records.Add(
                new()
                {
                    guideId = guideId,
                    ownerUid = ownerUid ?? "",
                    outcome = outcome,
                }
            );
        else
            known.outcome = outcome;
        return true;
    }

    /// <summary>
    /// Removes every record of this guide and owner, duplicates too, whereas Find stops at the
    /// first.
    /// </summary>
    public static bool Remove(List<StageGuideRecordSave>? records, string? guideId, string? ownerUid) =>
        records is not null
        && !string.IsNullOrWhiteSpace(guideId)
        && records.RemoveAll(record => IsOf(record, guideId, ownerUid)) > 0;

    /// <summary>Adds the records of the baseline that the result doesn't have.</summary>
    public static List<StageGuideRecordSave> MergeMissingFromBaseline(
        List<StageGuideRecordSave>? baseline,
        List<StageGuideRecordSave>? result
    )
    {
        // A given result list is extended in place and returned; a new one is made only for null.
        result ??= [];
        // The result wins a conflict: if it holds Skipped and the baseline Completed for the same
        // guide and owner, Skipped stays. Baseline records with a blank guide or an outcome that
        // can't be stored are dropped by Upsert.
        foreach (StageGuideRecordSave record in baseline ?? [])
            if (Find(result, record.guideId, record.ownerUid) is null)
                Upsert(result, record.guideId, record.ownerUid, record.outcome);
        return result;
    }

    static StageGuideRecordSave? Find(List<StageGuideRecordSave>? records, string? guideId, string? ownerUid) =>
        string.IsNullOrWhiteSpace(guideId) ? null : records?.Find(record => IsOf(record, guideId, ownerUid));

    /// <summary>
    /// A null owner is compared as "", the same form in which Upsert stores it.
    /// </summary>
    static bool IsOf(StageGuideRecordSave record, string guideId, string? ownerUid) =>
        record.guideId == guideId && record.ownerUid == (ownerUid ?? "");
}
