using Engine;
using OutGame.Backend;

/// <summary>
/// For developers: heroes that only this device believes in. The server is never told of them, and its next answer
/// takes them back.
/// </summary>
public static class LocalHeroes
{
    const int HighestBreakthrough = 5;

    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;
    static PlayerDatabase? Heroes => DataManager.InstanceOrNone?.PlayerDB;

    /// <summary>The server has refused it. False for everybody who is no developer.</summary>
    public static bool TryUnlockRefused(PlayerType hero)
    {
        if (!CheatSettings.EnableCheatMenu || !TryWin(hero))
            return false;
        Log.Warning($"[CharacterSelectUI] server unlock failed; applying local cheat unlock fallback type={hero}");
        return true;
    }

    public static bool TryWin(PlayerType hero) =>
        Heroes is { } heroes
        && TryPay(hero, heroes.GetUnlockFragmentCost(hero), static known => known.isUnlocked = true);

    public static bool TryRaise(PlayerType hero) =>
        Heroes is { } heroes
        && Save is { } save
        && save.GetCharacterProgress(hero).breakthroughLevel is var level
        && TryPay(hero, heroes.GetBreakthroughCost(hero, level), known => known.breakthroughLevel = level + 1);

    /// <summary>Pieces of a hero, for whoever wants to win him on this device.</summary>
    public static bool CheatGrantCharacterFragmentLocal(PlayerType type, int amount)
    {
        if (
            amount < 1
            || Save is not { } save
            || ItemManager.InstanceOrNone is not { } bag
            || HeroRecords.FragmentOf(type) is not { } fragment
        )
            return false;
        bag.SetItemCount(save, fragment, (int)Math.Min(int.MaxValue, save.GetFragmentCount(type) + (long)amount));
        save.MarkPendingCollectionInventoryPin();
        Keep(save, Game.Of<Texts>().Format("cheat.gift.given", ExchangeGoods.NameOf(fragment), amount));
        return true;
    }

    public static void CheatUnlockAllCharactersLocal() =>
        ChangeAll("cheat.heroes.all_won", static hero => hero.isUnlocked = true);

    public static void CheatMaxBreakthroughAllCharactersLocal()
    {
        ChangeAll("cheat.heroes.all_raised", static hero =>
            (hero.isUnlocked, hero.breakthroughLevel) = (true, HighestBreakthrough)
        );
        if (GameManager.InstanceOrNone is { ActivePlayer: { } active } game)
            game.RefreshRaisedHero(active.playerType);
    }

    static void ChangeAll(string text, Action<CharacterProgressSave> change)
    {
        if (Save is not { } save)
            return;
        HeroRecords.AddMissing(save.Server);
        foreach (CharacterProgressSave hero in save.Server.characterProgress)
            change(hero);
        save.Server.heroPickUpTutorialDone = true;
        Keep(save, Game.Of<Texts>().Format(text, save.Server.characterProgress.Count));
    }

    static void Keep(SaveLoadDataManager save, string said)
    {
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        AchievementManager.InstanceOrNone?.RefreshFromSaveCache(emitEvents: true);
        CheatManager.MarkLocalCharacterCheatOverride();
        CheatManager.SetMetaCheatStatus(said);
    }

    static bool TryPay(PlayerType hero, int price, Action<CharacterProgressSave> change)
    {
        if (
            Save is not { } save
            || HeroRecords.FragmentOf(hero) is not { } fragment
            || save.GetFragmentCount(hero) < price
        )
            return false;
        CharacterProgressSave known = save.GetCharacterProgress(hero);
        change(known);
        save.Server.characterProgress.RemoveAll(one => one.type == hero);
        save.Server.characterProgress.Add(known);
        ItemManager.InstanceOrNone?.SetItemCount(save, fragment, save.GetFragmentCount(hero) - price);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }
}
