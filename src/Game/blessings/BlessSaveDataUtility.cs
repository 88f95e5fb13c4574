/// <summary>Converts blessings to and from their saved form. Copies share nothing with the original.</summary>
public static class BlessSaveDataUtility
{
    /// <summary>
    /// A new field of the record has to be added here, in FromInstance and in ToInstance, or its
    /// value is silently lost on one of these ways. The tags are spread into a new collection and
    /// the recovery is cloned, since plain assignment would share both; a null recovery stays null.
    /// </summary>
    public static BlessSaveData Clone(BlessSaveData record) =>
        new()
        {
            instanceId = record.instanceId,
            itemId = record.itemId,
            baseGrade = record.baseGrade,
            activeTags = [.. record.activeTags],
            customStateValue = record.customStateValue,
            maxHpRecovery = record.maxHpRecovery?.Clone(),
            sourceOfferKey = record.sourceOfferKey,
            fromKarmaShopResonanceGrant = record.fromKarmaShopResonanceGrant,
        };

    /// <summary>
    /// Null gives an empty list. Null entries are dropped, so [a, null, b] yields two copies and b
    /// moves from index 2 to 1.
    /// </summary>
    public static List<BlessSaveData> CloneList(List<BlessSaveData>? records)
    {
        List<BlessSaveData> copies = [];
        foreach (BlessSaveData? record in records ?? [])
            if (record is not null)
                copies.Add(Clone(record));
        return copies;
    }

    /// <summary>
    /// Reads the live blessing's current state; later changes to its tags or recovery don't reach
    /// the record.
    /// </summary>
    public static BlessSaveData FromInstance(BlessInstance blessing) =>
        new()
        {
            instanceId = blessing.InstanceID,
            itemId = blessing.BaseData.itemID,
            baseGrade = blessing.BaseGrade,
            activeTags = [.. blessing.ActiveTags],
            customStateValue = blessing.customStateValue,
            maxHpRecovery = blessing.MaxHpRecovery.Clone(),
            sourceOfferKey = blessing.SourceOfferKey,
            fromKarmaShopResonanceGrant = blessing.FromKarmaShopResonanceGrant,
        };

    /// <summary>Null if the saved item isn't a blessing, or no longer exists.</summary>
    public static BlessInstance? ToInstance(BlessSaveData record)
    {
        // The type pattern also fails on null, so one test covers both a missing item and one of
        // another kind.
        if (DataManager.Instance.ItemDB.GetItemByID(record.itemId) is not Bless known)
            return null;
        // Asks for 0 tags because the saved ones are handed over by RestoreSavedState below.
        var blessing = new BlessInstance(known, null, record.instanceId, tagsToActivate: 0)
        {
            SourceOfferKey = record.sourceOfferKey,
            FromKarmaShopResonanceGrant = record.fromKarmaShopResonanceGrant,
        };
        blessing.RestoreSavedState(record.baseGrade, record.activeTags, record.customStateValue, record.maxHpRecovery);
        return blessing;
    }
}
