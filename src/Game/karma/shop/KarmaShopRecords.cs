/*
 * Carries account state from a server answer into the local save in two stages. TryTake turns away
 * missing or refused answers and hands the rest to Take, which has From build a snapshot, puts
 * local counts back where a change is still unsettled, and passes the result to the save manager.
 * Keep is the other stage: it writes a snapshot into the server part of the save, then notifies
 * listeners. Both stages walk the same table of collected items by reflection, so an item's name
 * must match an int field in the answer and in the snapshot.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Reflection;
using Engine;
using OutGame.Backend;

/// <summary>Takes from the server what the account has collected, and what it has bought in the karma shop.</summary>
public static class KarmaShopRecords
{
    const string BlessingUnlockStart = "BlessUnlock_";

    /// <summary>
    /// The things that accounts collect. Each has a field of its own name in the server's answer and in the snapshot
    /// that is made of it.
    /// </summary>
    static readonly IReadOnlyList<(AccountItem Item, FieldInfo InAnswer, FieldInfo InSnapshot)> _collected =
    [
        .. AccountItems
            .In(ItemPlace.Collection)
            .Select(static item =>
                (
                    item,
                    typeof(WalletPersistentStateResponse).GetField(item.Name)!,
                    typeof(BackendCompatibilityDtos.PersistentAuthorityStateDto).GetField(item.Name)!
                )
            ),
    ];

    /// <summary>
    /// Counts and pending grants are overwritten, while levels and blessings are merged. A snapshot
    /// without a level list therefore leaves levels alone, but one without a grant list empties the
    /// pending grants.
    /// </summary>
    public static void Keep(
        SaveLoadDataManager save,
        BackendCompatibilityDtos.PersistentAuthorityStateDto snapshot,
        bool isSaved
    )
    {
        ServerAuthorityData server = save.Server;
        foreach ((AccountItem item, _, FieldInfo told) in _collected)
            AccountItems.TrySetCount(server, item.Item, Count(told, snapshot));
        ApplyPermanentLevels(server, snapshot.ResolvePermanentLevels() ?? []);
        ApplyPendingGrants(server, snapshot.ResolvePendingGrants() ?? []);
        // Comes after all writes, so that listeners who read the save see the new counts, levels
        // and grants together.
        ItemManager.Instance.NotifyAllPersistentChanged();
        if (isSaved)
            save.SaveAccountSoon();
    }

    /// <summary>False for a missing or refused answer, which changes nothing.</summary>
    public static bool TryTake(
        [NotNullWhen(true)] WalletPersistentStateResponse? answer,
        ReadTicket asked,
        bool save = true
    )
    {
        if (answer is not { ok: true })
            return false;
        Take(answer, asked, save);
        return true;
    }

    /// <summary>
    /// Takes over what the server has answered, but keeps counts that have changed since it was asked.
    /// </summary>
    /// <param name="answer">One that the server has granted.</param>
    public static void Take(WalletPersistentStateResponse answer, ReadTicket asked, bool save = true)
    {
        SaveLoadDataManager kept = SaveLoadDataManager.Instance;
        BackendCompatibilityDtos.PersistentAuthorityStateDto told = From(answer);
        // These are the names of items whose local count must win over the answer.
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        // Runs after From, so the local count replaces the whole sum and isn't added to it. If the
        // answer says 5 and the save holds 8, a protected item goes into the snapshot as 8.
        foreach ((AccountItem item, _, FieldInfo count) in _collected)
            if (
                unanswered.Contains(item.Name)
                || RewardSettlement.IsProtectedFromRead(RewardSettlement.PersistentBarrierKey(item.Name), asked)
            )
                count.SetValue(told, AccountItems.CountOf(kept.Server, item.Item));
        kept.ApplyPersistentAuthoritySnapshot(told, save);
    }

    /// <summary>Adds to the answer what this device has eaten or found since the server counted.</summary>
    static BackendCompatibilityDtos.PersistentAuthorityStateDto From(WalletPersistentStateResponse answer)
    {
        var told = new BackendCompatibilityDtos.PersistentAuthorityStateDto
        {
            permanentLevels = answer.permanentLevels?.ConvertAll(
                level => new BackendCompatibilityDtos.PermanentLevelEntryDto
                {
                    id = level.id,
                    type = level.type,
                    level = level.level,
                }
            ),
            pendingGrants = Grants(answer.pendingGrants),
        };
        foreach ((AccountItem item, FieldInfo said, FieldInfo count) in _collected)
            count.SetValue(told, UntoldChanges.AddTo(Count(said, answer), item.Name));
        return told;
    }

    // All fields of things that are collected are numbers.
    static int Count(FieldInfo field, object record) => (int)field.GetValue(record)!;

    /// <summary>
    /// A missing list stays null here and isn't turned into an empty one.
    /// </summary>
    static List<BackendCompatibilityDtos.PendingGrantEntryDto>? Grants(List<WalletPendingGrantEntry>? told) =>
        told?.ConvertAll(grant => new BackendCompatibilityDtos.PendingGrantEntryDto
        {
            grantId = grant.grantId,
            type = grant.type,
            quantity = grant.quantity,
        });

    /// <summary>Levels and blessings that the server doesn't name stay.</summary>
    static void ApplyPermanentLevels(
        ServerAuthorityData server,
        List<BackendCompatibilityDtos.PermanentLevelEntryDto> entries
    )
    {
        // Works on a copy without duplicates, which takes the place of the old list only after the
        // loop.
        List<int> unlocked = [.. server.unlockedBlessingItemIds.Distinct()];
        foreach (BackendCompatibilityDtos.PermanentLevelEntryDto entry in entries)
        {
            string type = entry.ResolveType() ?? "";
            // A negative level counts as 0, which a stat stores but which unlocks no blessing.
            int level = Math.Max(0, entry.ResolveLevel());
            // The type is tried as a stat first, and only then as a blessing. A stat replaces the
            // entry of the same stat, even with a lower level. A blessing can only be added: level
            // 0 doesn't lock it again.
            if (Enum.TryParse(type, ignoreCase: true, out KarmaShopStatType stat) && stat != KarmaShopStatType.None)
                server.permanentLevels.Replace(
                    known => known.type == stat,
                    new()
                    {
                        id = type,
                        type = stat,
                        level = level,
                    }
                );
            else if (level > 0 && TryReadBlessing(type, out int blessing) && !unlocked.Contains(blessing))
                unlocked.Add(blessing);
        }
        server.unlockedBlessingItemIds = unlocked;
    }

    static bool TryReadBlessing(string type, out int itemId)
    {
        // Needed because the parse below, which would set the value, is skipped when the prefix
        // doesn't match.
        itemId = 0;
        // Case doesn't matter in the prefix, and the rest must be a positive number:
        // "blessunlock_12" gives 12, while "BlessUnlock_0" and "BlessUnlock_x" give false.
        return type.StartsWith(BlessingUnlockStart, StringComparison.OrdinalIgnoreCase)
            && int.TryParse(
                type.AsSpan(BlessingUnlockStart.Length),
                NumberStyles.Integer,
                CultureInfo.InvariantCulture,
                out itemId
            )
            && itemId > 0;
    }

    static void ApplyPendingGrants(
        ServerAuthorityData server,
        List<BackendCompatibilityDtos.PendingGrantEntryDto> entries
    )
    {
        // The server's list replaces the local one, so a grant that it no longer names is gone.
        // Entries of an unknown type or None are dropped, and a quantity below 1 becomes 1.
        server.pendingGrants.Clear();
        foreach (BackendCompatibilityDtos.PendingGrantEntryDto entry in entries)
            if (
                Enum.TryParse(entry.ResolveType(), ignoreCase: true, out KarmaShopConsumableType type)
                && type != KarmaShopConsumableType.None
            )
                server.pendingGrants.Add(
                    new()
                    {
                        grantId = entry.ResolveGrantId(),
                        type = type,
                        quantity = Math.Max(1, entry.ResolveQuantity()),
                    }
                );
    }
}
