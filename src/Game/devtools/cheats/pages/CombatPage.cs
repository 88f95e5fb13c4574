/*
 * Writes the combat controls and acts on them in the same pass: a panel call draws a control and
 * returns whether it was pressed or what it is now set to. Write asks for a run first, then goes
 * through the four sections from top to bottom. The page stores nothing itself: the switches live
 * in CheatSettings, and the hero's numbers are read again on each pass, so a line drawn above a
 * button shows the value from before that press.
 */
using System.Globalization;
using static HeroCheats;

/// <summary>Changes health, shield, energy and stats of the active hero.</summary>
public sealed class CombatPage : CheatPage
{
    const string Unknown = "—";

    /// <summary>
    /// Whole percents, as shown on the buttons. The callers convert them where the receiving method
    /// counts in fractions.
    /// </summary>
    static readonly IReadOnlyList<int> _attackSteps = [20, 50, 100],
        _chanceSteps = [10, 30];

    public override CheatCategory Category => CheatCategory.CombatSettings;

    public override void Write(CheatPanel panel)
    {
        panel.NeedsRun();
        WriteBody(panel);
        WriteInvincible(panel);
        WriteAttack(panel);
        WriteChances(panel);
    }

    static void WriteBody(CheatPanel panel)
    {
        panel.Title("cheat.body");
        panel.Line(
            "cheat.life",
            Hero is { HealthSystem: var health } ? $"{health.CurrentHp} / {health.MaxHp}" : Unknown
        );
        if (panel.Button("cheat.heal"))
            RestoreFullHpToActivePlayer();
        CheatSettings.CheatInfiniteEnergy = panel.Toggle("cheat.energy", CheatSettings.CheatInfiniteEnergy);
        // The old value is kept so that a switch from off to on can be told from one that was on
        // already. Only that change grants the shield at once; later passes with the switch on
        // don't grant it again.
        bool hadShield = CheatSettings.CheatShieldExtra50PctMaxHp,
            hasShield = panel.Toggle("cheat.shield", hadShield);
        CheatSettings.CheatShieldExtra50PctMaxHp = hasShield;
        bool isNew = hasShield && !hadShield;
        // The button must stand first: with isNew in front, the || would skip drawing it in the
        // pass where the switch goes on.
        if (panel.Button("cheat.shield_again") || isNew)
            GrantShieldBonusHalfMaxHpToActivePlayer();
    }

    static void WriteInvincible(CheatPanel panel)
    {
        panel.Title("cheat.invincible");
        panel.Line(CheatSettings.CheatGodMode ? "cheat.invincible.is_on" : "cheat.invincible.is_off");
        panel.Across(2);
        if (panel.Button("cheat.invincible.on"))
            ApplyGodMode(true);
        if (panel.Button("cheat.invincible.off"))
            ApplyGodMode(false);
    }

    static void WriteAttack(CheatPanel panel)
    {
        panel.Title("cheat.attack");
        panel.Line("cheat.attack.now", Shown(Hero?.AttackDamage));
        panel.Across(3);
        foreach (int percent in _attackSteps)
            if (panel.Button("cheat.add_percent", percent))
                CheatAddAttackPercent(percent / 100f);
        panel.Across(1);
        if (panel.Button("cheat.attack.reset"))
            CheatResetAttackBonus();
    }

    static void WriteChances(CheatPanel panel)
    {
        // Both are percents, but only the defence limit is divided by 100 before use: 70 is passed
        // on as 0.7, while 100 is passed on as it is.
        const int MostCritical = 100,
            MostDefence = 70;
        panel.Title("cheat.chances");
        panel.Line("cheat.critical.now", Shown(Hero?.CriticalRate, "%"));
        // Without a hero the null goes through to Shown, which writes the dash. A normalized
        // chance of 0.25 becomes "25.0%".
        panel.Line(
            "cheat.defence.now",
            Shown(Hero is { } hero ? NormalizeDefenceChance(hero.DefenceRate) * 100 : null, "%")
        );

        panel.Group("cheat.critical");
        panel.Across(3);
        foreach (int percent in _chanceSteps)
            if (panel.Button("cheat.add_percent", percent))
                CheatAddCriticalRate(percent);
        if (panel.Button("cheat.critical.set", MostCritical))
            CheatSetCriticalRate(MostCritical);
        panel.Across(1);
        if (panel.Button("cheat.critical.reset"))
            CheatResetCriticalRate();

        panel.Group("cheat.defence");
        panel.Across(3);
        foreach (int percent in _chanceSteps)
            if (panel.Button("cheat.add_percent", percent))
                CheatAddDefenceChance(percent / 100f);
        if (panel.Button("cheat.defence.set", MostDefence))
            CheatSetDefenceChance(MostDefence / 100f);
        panel.Across(1);
        if (panel.Button("cheat.defence.reset"))
            CheatResetDefenceChance();
    }

    /// <summary>
    /// One decimal with a point, whatever the system language: 12.34 with "%" gives "12.3%". Null
    /// gives the dash without a unit.
    /// </summary>
    static string Shown(float? value, string unit = "") =>
        value is { } number ? number.ToString("F1", CultureInfo.InvariantCulture) + unit : Unknown;
}
