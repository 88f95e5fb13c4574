/// <summary>Whether fragments could recruit a hero, or raise him, at once.</summary>
public static class HeroNews
{
    static PlayerDatabase Heroes => DataManager.Instance.PlayerDB;

    public static bool HasAny()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        for (PlayerType hero = PlayerType.Warrior; hero < PlayerType.Total; hero++)
            if (CanGrow(hero, save.GetCharacterProgress(hero).isUnlocked, save.GetFragmentCount(hero)))
                return true;
        return false;
    }

    /// <param name="fragments">Those of that hero that aren't spent yet.</param>
    public static bool CanGrow(PlayerType hero, bool isWon, int fragments)
    {
        if (!isWon)
            return fragments >= Heroes.GetUnlockFragmentCost(hero);
        int level = HeroRecords.BreakthroughOf(SaveLoadDataManager.Instance.Server, hero);
        return level < HeroPrices.MostBreakthroughs && fragments >= Heroes.GetBreakthroughCost(hero, level);
    }
}
