using Engine;

/// <summary>
/// For developers: heroes that only this device believes in. The server is never told of them, and its next answer takes them
/// back.
/// </summary>
public static class LocalHeroes
{
    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;
    static PlayerDatabase? Heroes => DataManager.InstanceOrNone?.PlayerDB;

    /// <summary>The server has refused it. False for everybody who is no developer.</summary>
    public static bool TryUnlockRefused(PlayerType hero)
    {
        if (!CheatSettings.EnableCheatMenu || !TryWin(hero)) return false;
        Log.Warning($"[CharacterSelectUI] server unlock failed; applying local cheat unlock fallback type={hero}");
        return true;
    }

    public static bool TryWin(PlayerType hero) => Heroes is { } heroes && TryPay(hero, heroes.GetUnlockFragmentCost(hero), static known => known.isUnlocked = true);

    public static bool TryRaise(PlayerType hero) => Heroes is { } heroes && Save is { } save && save.GetCharacterProgress(hero).breakthroughLevel is var level
        && TryPay(hero, heroes.GetBreakthroughCost(hero, level), known => known.breakthroughLevel = level + 1);

    static bool TryPay(PlayerType hero, int price, Action<CharacterProgressSave> change)
    {
        if (Save is not { } save || HeroRecords.FragmentOf(hero) is not { } fragment || save.GetFragmentCount(hero) < price) return false;
        CharacterProgressSave known = save.GetCharacterProgress(hero);
        change(known);
        save.Server.characterProgress.RemoveAll(one => one.type == hero);
        save.Server.characterProgress.Add(known);
        ItemManager.InstanceOrNone?.SetItemCount(save, fragment, save.GetFragmentCount(hero) - price);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }
}
