/// <summary>
/// In the first runs of an account, Zeriz waits behind the first golden elevator of each, and behind later ones for
/// whoever carries much gold. Where chance alone sends her, newcomers meet her with an empty purse or not at all, and
/// leave all their gold behind.
/// </summary>
static class FirstBargains
{
    /// <summary>Pays for two or three of her goods.</summary>
    const int FullPurse = 30;

    /// <summary>
    /// Whether she shall be in that room beside the floors. Null when chance decides: also in the very first run,
    /// before she has come to the camp.
    /// </summary>
    public static bool? IsDueIn(Room room) =>
        room.IsBesideFloors && FirstRuns.AreNow && SaveLoadDataManager.Instance.IsDeathTutorialDone
            ? room.SecretVisitId <= 1 || ItemManager.Instance.Gold >= FullPurse
            : null;

    public static bool Has(RoomPrefabEntry room) => room.prefab.Get<RoomPlan>()?.Has<Npc_Zeriz>() == true;
}
