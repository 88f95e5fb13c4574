using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>What was collected, and what the karma shop sold for good or for the next run.</summary>
public static class KarmaShopRecords
{
    const string BlessingUnlockStart = "BlessUnlock_";

    public static void Keep(ServerAuthorityData server, BackendCompatibilityDtos.PersistentAuthorityStateDto snapshot)
    {
        server.crystalFragments = Math.Max(0, snapshot.crystalFragments);
        server.preservedFood = Math.Max(0, snapshot.preservedFood);
        server.chocolate = Math.Max(0, snapshot.chocolate);
        server.universalFragment = Math.Max(0, snapshot.universalFragment);
        server.eventCoin = Math.Max(0, snapshot.eventCoin);
        server.equipmentFragmentNormal = Math.Max(0, snapshot.equipmentFragmentNormal);
        server.equipmentFragmentAdvanced = Math.Max(0, snapshot.equipmentFragmentAdvanced);
        server.equipmentFragmentRare = Math.Max(0, snapshot.equipmentFragmentRare);
        server.equipmentFragmentEpic = Math.Max(0, snapshot.equipmentFragmentEpic);
        server.equipmentFragmentLegend = Math.Max(0, snapshot.equipmentFragmentLegend);
        ApplyPermanentLevels(server, snapshot.ResolvePermanentLevels() ?? []);
        ApplyPendingGrants(server, snapshot.ResolvePendingGrants() ?? []);
        Game.Find<ItemManager>()?.NotifyAllPersistentChanged();
    }

    /// <summary>False when it answers nothing, or somebody else. What was confirmed since the question was asked stays as it is.</summary>
    public static bool TryTake(WalletPersistentStateResponse? answer, RewardSettlement.ReadTicket asked, bool save = true)
    {
        if (answer is not { ok: true } || !RewardSettlement.IsCurrentAccount(asked) || SaveLoadDataManager.Instance is not { } kept) return false;
        BackendCompatibilityDtos.PersistentAuthorityStateDto told = From(answer);
        ServerAuthorityData now = kept.Server;
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        Spare("crystalFragments", ref told.crystalFragments, now.crystalFragments);
        Spare("preservedFood", ref told.preservedFood, now.preservedFood);
        Spare("chocolate", ref told.chocolate, now.chocolate);
        Spare("universalFragment", ref told.universalFragment, now.universalFragment);
        Spare("eventCoin", ref told.eventCoin, now.eventCoin);
        Spare("equipmentFragmentNormal", ref told.equipmentFragmentNormal, now.equipmentFragmentNormal);
        Spare("equipmentFragmentAdvanced", ref told.equipmentFragmentAdvanced, now.equipmentFragmentAdvanced);
        Spare("equipmentFragmentRare", ref told.equipmentFragmentRare, now.equipmentFragmentRare);
        Spare("equipmentFragmentEpic", ref told.equipmentFragmentEpic, now.equipmentFragmentEpic);
        Spare("equipmentFragmentLegend", ref told.equipmentFragmentLegend, now.equipmentFragmentLegend);
        kept.ApplyPersistentAuthoritySnapshot(told, save);
        return true;

        void Spare(string field, ref int count, int known)
        {
            if (unanswered.Contains(field) || RewardSettlement.IsProtectedFromRead(RewardSettlement.PersistentBarrierKey(field), asked)) count = known;
        }
    }

    /// <summary>With what this device has eaten or found since the server counted.</summary>
    static BackendCompatibilityDtos.PersistentAuthorityStateDto From(WalletPersistentStateResponse answer) => new()
    {
        ok = answer.ok, error = answer.error,
        crystalFragments = UntoldChanges.AddTo(answer.crystalFragments, "crystalFragments"), shineCrystals = answer.shineCrystals,
        preservedFood = UntoldChanges.AddTo(answer.preservedFood, "preservedFood"), chocolate = UntoldChanges.AddTo(answer.chocolate, "chocolate"),
        universalFragment = UntoldChanges.AddTo(answer.universalFragment, "universalFragment"), eventCoin = UntoldChanges.AddTo(answer.eventCoin, "eventCoin"),
        equipmentFragmentNormal = UntoldChanges.AddTo(answer.equipmentFragmentNormal, "equipmentFragmentNormal"), equipmentFragmentAdvanced = UntoldChanges.AddTo(answer.equipmentFragmentAdvanced, "equipmentFragmentAdvanced"), equipmentFragmentRare = UntoldChanges.AddTo(answer.equipmentFragmentRare, "equipmentFragmentRare"),
        equipmentFragmentEpic = UntoldChanges.AddTo(answer.equipmentFragmentEpic, "equipmentFragmentEpic"), equipmentFragmentLegend = UntoldChanges.AddTo(answer.equipmentFragmentLegend, "equipmentFragmentLegend"),
        permanentLevels = answer.permanentLevels?.ConvertAll(level => new BackendCompatibilityDtos.PermanentLevelEntryDto { id = level.id, type = level.type, level = level.level }),
        pendingGrants = Grants(answer.pendingGrants), consumedPendingGrants = Grants(answer.consumedPendingGrants),
    };

    static List<BackendCompatibilityDtos.PendingGrantEntryDto>? Grants(List<WalletPendingGrantEntry>? told) =>
        told?.ConvertAll(grant => new BackendCompatibilityDtos.PendingGrantEntryDto { grantId = grant.grantId, type = grant.type, quantity = grant.quantity });

    /// <summary>Levels and blessings that the server doesn't name stay.</summary>
    static void ApplyPermanentLevels(ServerAuthorityData server, List<BackendCompatibilityDtos.PermanentLevelEntryDto> entries)
    {
        List<int> unlocked = [.. server.unlockedBlessingItemIds.Distinct()];
        foreach (BackendCompatibilityDtos.PermanentLevelEntryDto entry in entries)
        {
            string type = entry.ResolveType() ?? "";
            int level = Math.Max(0, entry.ResolveLevel());
            if (Enum.TryParse(type, ignoreCase: true, out KarmaShopStatType stat) && stat != KarmaShopStatType.None)
                server.permanentLevels.Replace(known => known.type == stat, new() { id = type, type = stat, level = level });
            else if (level > 0 && type.StartsWith(BlessingUnlockStart, StringComparison.OrdinalIgnoreCase)
                && int.TryParse(type.AsSpan(BlessingUnlockStart.Length), NumberStyles.Integer, CultureInfo.InvariantCulture, out int blessing) && blessing > 0 && !unlocked.Contains(blessing))
                unlocked.Add(blessing);
        }
        server.unlockedBlessingItemIds = unlocked;
    }

    static void ApplyPendingGrants(ServerAuthorityData server, List<BackendCompatibilityDtos.PendingGrantEntryDto> entries)
    {
        server.pendingGrants.Clear();
        foreach (BackendCompatibilityDtos.PendingGrantEntryDto entry in entries)
            if (Enum.TryParse(entry.ResolveType(), ignoreCase: true, out KarmaShopConsumableType type) && type != KarmaShopConsumableType.None)
                server.pendingGrants.Add(new() { grantId = entry.ResolveGrantId(), type = type, quantity = Math.Max(1, entry.ResolveQuantity()) });
    }
}
