using System.Diagnostics.CodeAnalysis;

/// <summary>Copies of stored blessings that share nothing with the original.</summary>
public static class BlessSaveDataUtility
{
    [return: NotNullIfNotNull(nameof(record))]
    public static BlessSaveData? Clone(BlessSaveData? record) => record is null ? null : new()
    {
        instanceId = record.instanceId,
        itemId = record.itemId,
        baseGrade = record.baseGrade,
        activeTags = [.. record.activeTags ?? []],
        customStateValue = record.customStateValue,
        maxHpRecovery = record.maxHpRecovery?.Clone(),
        sourceOfferKey = record.sourceOfferKey ?? "",
        fromKarmaShopResonanceGrant = record.fromKarmaShopResonanceGrant,
    };

    public static List<BlessSaveData> CloneList(List<BlessSaveData>? records)
    {
        List<BlessSaveData> copies = [];
        foreach (BlessSaveData? record in records ?? [])
            if (record is not null) copies.Add(Clone(record));
        return copies;
    }
}
