/// <summary>Compares a hero whose things have changed with one who starts now with the same things.</summary>
static class MadeAnew
{
    /// <summary>How the hero differs from one who starts now with the same things; null when he doesn't.</summary>
    public static string? Difference(GameDriver driver, Player hero)
    {
        string before = Stats(hero);
        hero.GridClear();
        hero.PlayerInitializeFromRuntime(driver[4, 4], preserveCombatVitals: false);
        driver.Find<EquipmentManager>().RefreshActivePlayerEquipmentEffects();
        hero.HealthSystem.RestoreFullHealth();
        return before == Stats(hero) ? null : $"the hero had {before}, and made anew he has {Stats(hero)}";
    }

    static string Stats(Player hero) =>
        string.Join(
            ' ',
            Enum.GetValues<StatType>()
                .Select(stat =>
                    FormattableString.Invariant($"{stat}={hero.AttributeSystem.GetCalculateStat(stat):0.###}")
                )
        ) + $" shield={hero.CurrentShield}";
}
