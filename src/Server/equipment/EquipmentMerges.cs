namespace Server;

/// <summary>Turns several pieces of equipment into a better one.</summary>
static class EquipmentMerges
{
    const string NoMerge = "ERR_INVALID_MATERIAL";

    /// <summary>Carries out all of these merges, or none of them.</summary>
    /// <param name="main">
    /// The piece that is improved, which may be protected. If this is null, it is the first piece of each merge, and
    /// none of the pieces may be protected.
    /// </param>
    /// <returns>The reason why they can't be carried out; null if they were.</returns>
    public static string? Make(Account account, List<EquipmentMergeBatchEntry> merges, string? main)
    {
        Equipment own = Equipment.Of(account);
        EquipmentGrowth growth = account.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);
        HashSet<string> used = [];
        List<(List<EquipmentEntryFb> Parts, EquipmentEntryFb Improved)> found = [];
        int price = 0;
        foreach (EquipmentMergeBatchEntry merge in merges)
        {
            if (
                FindParts(own, merge.instanceIdsToRemove, used) is not { } parts
                || parts.Find(part => main is null || part.instanceId == main) is not { } improved
            )
                return Equipment.NotYours;
            if (parts.Exists(part => part.isProtected && part.instanceId != main))
                return Equipment.Protected;
            if (!IsNext(account, growth, improved, merge) || !CanMerge(growth, improved, parts))
                return NoMerge;
            price += growth.PriceOf(EquipmentKind.Of(improved.itemId));
            found.Add((parts, improved));
        }
        if (!Purse.TryChange(account, Equipment.MergePrice, -price, "equipment_merge"))
            return Equipment.TooDear;
        HashSet<EquipmentEntryFb> gone = [.. found.SelectMany(static merge => merge.Parts)];
        own.items.RemoveAll(gone.Contains);
        for (int i = 0; i < found.Count; i++)
        {
            EquipmentEntryFb made = Equipment.Give(account, merges[i].newItemId);
            made.isProtected = found[i].Improved.isProtected;
            made.equippedSlot = found[i].Improved.equippedSlot;
        }
        return null;
    }

    /// <summary>
    /// The pieces that a merge takes away; null if one of them isn't there or is already used by another merge.
    /// </summary>
    static List<EquipmentEntryFb>? FindParts(Equipment own, List<string> ids, HashSet<string> used)
    {
        List<EquipmentEntryFb> parts = [];
        foreach (string id in ids)
        {
            if (own.Find(id) is not { } part || !used.Add(id))
                return null;
            parts.Add(part);
        }
        return parts;
    }

    /// <summary>Whether the merge asks for the piece that this one becomes next.</summary>
    static bool IsNext(
        Account account,
        EquipmentGrowth growth,
        EquipmentEntryFb piece,
        EquipmentMergeBatchEntry merge
    ) =>
        growth.Next(EquipmentKind.Of(piece.itemId)) is { } next
        // The content may have had more pieces when the account received this one.
        && Equipment.Exists(account, next)
        && merge.newItemId == next.ItemId
        && merge.currentRarity == (int)next.Rarity;

    /// <summary>Whether the number of other pieces is right and all of them fit.</summary>
    static bool CanMerge(EquipmentGrowth growth, EquipmentEntryFb piece, List<EquipmentEntryFb> parts)
    {
        EquipmentPart wanted = PartOf(piece);
        EquipmentMerge merge = growth.MergeOf(wanted.Rarity, wanted.Tier);
        return merge.Materials == parts.Count - 1
            && parts.TrueForAll(part => part == piece || merge.Fits(wanted, PartOf(part)));
    }

    static EquipmentPart PartOf(EquipmentEntryFb piece)
    {
        EquipmentKind kind = EquipmentKind.Of(piece.itemId);
        return new(piece.itemId, kind.Slot, (ItemRarity)piece.currentRarity, kind.Tier);
    }
}
