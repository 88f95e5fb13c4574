/*
 * Times the steps of a fight between one warrior and 40 skeletons under different sets of
 * blessings. Each benchmark has its own set-up, which builds a new fight through MakeFight and
 * plays 600 steps before anything is measured. Without, With and WithAll share Step, which strikes
 * once in 48 steps, while Blow strikes before each step.
 */
using BenchmarkDotNet.Attributes;

/// <summary>A hero among 40 enemies that fight him, with and without 16 blessings. Nobody dies.</summary>
public class Blessings
{
    const int Foes = 40,
        StepsBetweenBlows = 48,
        WarmUpSteps = 600;

    static readonly string[] _sixteen =
    [
        "boomerang",
        "buckshot",
        "beehive",
        "acrobatic-dagger",
        "crimson-dagger",
        "double-slingshot",
        "enlargement-spray",
        "continuous-charging",
        "guardian-necklace",
        "beginners-luck",
        "blood-pack",
        "holy-water",
        "last-dance",
        "broken-hourglass",
        "hunters-instinct",
        "cosmic-clock",
    ];

    GameDriver _driver = null!; // Made anew by each set-up.
    Player _hero = null!;
    Enemy _target = null!;
    int _steps;

    [GlobalSetup(Target = nameof(Without))]
    public void SetUpWithout() => MakeFight([]);

    [GlobalSetup(Target = nameof(With))]
    public void SetUpWith() => MakeFight(_sixteen);

    [GlobalSetup(Target = nameof(WithAll))]
    public void SetUpWithAll() => MakeFight(null);

    [GlobalSetup(Target = nameof(Blow))]
    public void SetUpBlow() => MakeFight(_sixteen);

    [GlobalCleanup]
    public void CleanUp() => _driver.Dispose();

    [Benchmark(Description = "40 foes fight a hero, a step")]
    public void Without() => Step();

    [Benchmark(Description = "the same with 16 blessings")]
    public void With() => Step();

    [Benchmark(Description = "the same with all that there are")]
    public void WithAll() => Step();

    [Benchmark(Description = "a blow with 16 blessings, and its step")]
    public void Blow()
    {
        Strike();
        _driver.Game.Step();
    }

    /// <summary>
    /// The test comes before the increment, so blows fall at steps 0, 48, 96 and so on. The warm-up
    /// leaves _steps at 600, and 600 % 48 is 24, so the first measured blow comes after 24 more
    /// steps, at 624.
    /// </summary>
    void Step()
    {
        if (_steps % StepsBetweenBlows == 0)
            Strike();
        _steps++;
        _driver.Game.Step();
    }

    /// <summary>
    /// Reports the hit directly, so these blows come when the benchmark wants them and not when the
    /// hero gets to attack.
    /// </summary>
    void Strike() =>
        _hero.AttackSystem.OnTargetHit(
            _target.HealthSystem,
            _hero.normalAttack ?? throw new InvalidOperationException("A warrior strikes."),
            default,
            default
        );

    /// <param name="blessings">The hero's blessings; null for all that there are.</param>
    void MakeFight(string[]? blessings)
    {
        _driver = GameDriver.Start("ground");
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _hero.HealthSystem.SetCheatImmortal(true);
        for (int i = 0; i < Foes; i++)
        {
            // Two rows below the hero and the others above him.
            int row = i / 9;
            // Foes 0 to 17 fill rows 0 and 1. From foe 18 on, four is added, so they stand in rows
            // 6, 7 and 8, and rows 2 to 5 around the hero stay empty.
            Enemy foe = _driver.Put<Enemy>("skeleton", i % 9, row < 2 ? row : row + 4);
            // The new base value has to be worked into the stats before health is filled up to it.
            foe.AttributeSystem.SetBaseStat(StatType.Hp, 10_000_000);
            foe.AttributeSystem.ForceRecalculate();
            foe.HealthSystem.RestoreFullHealth();
            // Each round overwrites this, so the last foe, number 39 at (3, 8), takes the blows.
            _target = foe;
        }
        foreach (string name in blessings ?? [.. _driver.Content.All<Bless>().Select(bless => bless.Name)])
        {
            var blessing = new BlessInstance(_driver.Content.Get<Bless>(name), -1);
            blessing.SetBaseGrade(3);
            _hero.currentPlayerBlesses.AddBlessing(blessing);
        }
        _hero.currentPlayerBlesses.ReapplyAllBuffs();
        // Comes last because Step needs the target and should already run with the blessings.
        for (int i = 0; i < WarmUpSteps; i++)
            Step();
    }
}
