/// <summary>Whether some hero could be recruited or raised at once.</summary>
public static class HeroNews
{
    public static bool HasAny()
    {
        PlayerDatabase heroes = DataManager.Instance.PlayerDB;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        for (PlayerType hero = PlayerType.Warrior; hero < PlayerType.Total; hero++)
        {
            CharacterProgressSave known = save.GetCharacterProgress(hero);
            bool isWon = known.isUnlocked;
            if (isWon && known.breakthroughLevel >= HeroPrices.MostBreakthroughs)
                continue;
            int price = isWon
                ? heroes.GetBreakthroughCost(hero, known.breakthroughLevel)
                : heroes.GetUnlockFragmentCost(hero);
            if (save.GetFragmentCount(hero) >= price)
                return true;
        }
        return false;
    }
}
