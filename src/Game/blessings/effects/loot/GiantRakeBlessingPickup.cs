using Engine;

/// <summary>With the giant rake, a thing that the hero picks up from the floor may count twice.</summary>
public static class GiantRakeBlessingPickup
{
    /// <param name="lootObjectKey">
    /// Seeds the roll, so that a player who loads the run again from before the pickup gets the same result. Empty for
    /// a free roll.
    /// </param>
    /// <returns>1 or 2.</returns>
    public static int ResolveFloorPickupEffectMultiplier(Player player, Item item, string lootObjectKey)
    {
        if (item.itemCategory == ItemCategory.Blessing)
            return 1;
        if (!player.currentPlayerBlesses.TryGetBlessInstance((int)ItemIDType.GiantRake, out BlessInstance? rake))
            return 1;
        int grade = rake.GetGradeForTag(BlessTag.Chance);
        float chance = FindChanceCondition(rake.BaseData.buffEffect)?.GetValueForActiveBlessingGrade(grade) ?? 0;
        IChance luck =
            lootObjectKey.Length > 0
                ? RoomRngKeyUtility.CreateDeterministicRandom($"giant_rake:{lootObjectKey}:{item.itemID}")
                : Game.Of<IChance>();
        if (luck.NextDouble() >= chance)
            return 1;
        EventManager.Instance.BroadcastBlessingEffect(rake.BaseData.itemIcon);
        return 2;
    }

    public static ConditionData? FindChanceCondition(BlessBuff buff) =>
        buff.possibleConditions.Find(condition => condition.possibleTag == BlessTag.Chance);
}
