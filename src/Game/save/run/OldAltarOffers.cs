/// <summary>
/// Older saves keep an altar's offers in two lists, of keys and of blessings. A run that goes on gets whole offers from
/// them.
/// </summary>
public static class OldAltarOffers
{
    public static void Renew(SaveLoadDataManager save)
    {
        if (save.TryGetCurrentFloorRoomSave() is not { } room)
            return;
        int known = room.altarBlessOffers.Count;
        foreach ((string key, int id) in room.altarBlessCommitObjectKeys.Zip(room.altarBlessCommitItemIds))
            if (!string.IsNullOrEmpty(key) && id >= 1 && !room.altarBlessOffers.Exists(offer => offer.objectKey == key))
                room.altarBlessOffers.Add(
                    new()
                    {
                        objectKey = key,
                        blessing = new() { itemId = id, sourceOfferKey = key },
                        resolved = IsOnBoard(save.Runtime, id) || room.curseCleanseBlessItemIds.Contains(id),
                    }
                );
        if (room.altarBlessOffers.Count > known)
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
    }

    static bool IsOnBoard(SaveLoadDataManager.RunRuntime run, int id) =>
        (run.bingoSize == BoardSize.Large ? run.bingo : run.bingo3x3).Any(slot =>
            !string.IsNullOrEmpty(slot) && run.blessings.Find(blessing => blessing.instanceId == slot)?.itemId == id
        );
}
