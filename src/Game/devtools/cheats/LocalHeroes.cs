using Engine;
using OutGame.Backend;

/// <summary>
/// For developers: heroes that only this device believes in. The server is never told of them, and its next answer
/// takes them back.
/// </summary>
public static class LocalHeroes
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    /// <summary>The server has refused it. False for everybody who is no developer.</summary>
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

    /// <summary>Pieces of a hero, for whoever wants to win him on this device.</summary>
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
