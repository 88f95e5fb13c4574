using Engine;
using OutGame.Backend;

/// <summary>
/// For developers: wins and raises heroes on this device only. The server is never told, and its next answer takes them
/// back.
/// </summary>
public static class LocalHeroes
{
    /// <summary>
    /// The panel gives pieces of this hero only on this device, as its text `cheat.heroes.about` tells testers.
    /// </summary>
    public const PlayerType NeverFromServer = PlayerType.Niv;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    /// <summary>Wins a hero here after the server has refused it. Always returns false for players.</summary>
    public static bool TryUnlockRefused(PlayerType hero)
    {
        if (!CheatSettings.EnableCheatMenu || !TryWin(hero))
            return false;
        Log.Warning($"[CharacterSelectUI] server unlock failed; applying local cheat unlock fallback type={hero}");
        return true;
    }

    public static bool TryWin(PlayerType hero) =>
        TryPay(hero, Heroes.GetUnlockFragmentCost(hero), static known => known.isUnlocked = true);

    public static bool TryRaise(PlayerType hero)
    {
        int level = Save.GetCharacterProgress(hero).breakthroughLevel;
        return TryPay(hero, Heroes.GetBreakthroughCost(hero, level), known => known.breakthroughLevel = level + 1);
    }

    /// <summary>Gives pieces of a hero, with which he can be won on this device.</summary>
    public static bool CheatGrantCharacterFragmentLocal(PlayerType type, int amount)
    {
        if (amount < 1 || HeroRecords.FragmentOf(type) is not { } fragment)
            return false;
        ItemManager.Instance.SetItemCount(
            Save,
            fragment,
            (int)Math.Min(int.MaxValue, Save.GetFragmentCount(type) + (long)amount)
        );
        Save.MarkPendingCollectionInventoryPin();
        Keep(Game.Of<Texts>().Format("cheat.gift.given", ExchangeGoods.NameOf(fragment), amount));
        return true;
    }

    public static void CheatUnlockAllCharactersLocal() =>
        ChangeAll("cheat.heroes.all_won", static hero => hero.isUnlocked = true);

    public static void CheatMaxBreakthroughAllCharactersLocal()
    {
        ChangeAll("cheat.heroes.all_raised", static hero =>
        {
            hero.isUnlocked = true;
            hero.breakthroughLevel = HeroPrices.MostBreakthroughs;
        });
        GameManager game = GameManager.Instance;
        if (game.ActivePlayer is { } active)
            game.RefreshRaisedHero(active.playerType);
    }

    static void ChangeAll(string text, Action<CharacterProgressSave> change)
    {
        HeroRecords.AddMissing(Save.Server);
        foreach (CharacterProgressSave hero in Save.Server.characterProgress)
            change(hero);
        Save.Server.heroPickUpTutorialDone = true;
        Keep(Game.Of<Texts>().Format(text, Save.Server.characterProgress.Count));
    }

    static void Keep(string said)
    {
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        CheatManager.MarkLocalCharacterCheatOverride();
        CheatManager.SetMetaCheatStatus(said);
    }

    static bool TryPay(PlayerType hero, int price, Action<CharacterProgressSave> change)
    {
        if (HeroRecords.FragmentOf(hero) is not { } fragment || Save.GetFragmentCount(hero) < price)
            return false;
        CharacterProgressSave known = Save.GetCharacterProgress(hero);
        change(known);
        Save.Server.characterProgress.RemoveAll(one => one.type == hero);
        Save.Server.characterProgress.Add(known);
        ItemManager.Instance.SetItemCount(Save, fragment, Save.GetFragmentCount(hero) - price);
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }
}
