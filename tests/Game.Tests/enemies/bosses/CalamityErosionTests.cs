/*
 * Checks in which cells the boss's attacks announce themselves, and when. His AI is off, so that
 * an attack starts when a test asks for it. The constructor hooks into the pool and collects the
 * danger areas it hands out, and NextWarning turns the next batch into a text of column or row
 * numbers, which the tests compare with the expected lines. Wound sets the share of life on which
 * the second waves depend.
 */
using Engine;
using Xunit;

public sealed class CalamityErosionTests : IDisposable
{
    /// <summary>
    /// Written just as NextWarning joins them: ascending, each line once, with single spaces.
    /// </summary>
    const string EvenColumns = "2 4 6",
        OddColumns = "1 3 5 7",
        OddRows = "1 3 5 7",
        EvenRows = "2 4 6";

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly EnemyCalamityErosion _boss;
    readonly Player _hero;
    readonly List<SceneObject> _warnings = [];

    public CalamityErosionTests()
    {
        _boss = _driver.Put<EnemyCalamityErosion>("calamity-erosion", 4, 8);
        _hero = _driver.PutImmortalHero(4, 2);
        _boss.aiMachine.OnDisableAI();
        // The hook notes an area when it is prepared, so a warning counts even if it is soon gone
        // again.
        _driver.Game.Pool.Preparing += thing =>
        {
            if (thing.Get<DangerArea>() is not null)
                _warnings.Add(thing);
        };
        _driver.Run(8.5f);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Half of his life already belongs to the second half: 0.5 brings the other columns, 0.51 does
    /// not.
    /// </summary>
    [Theory]
    [InlineData(4, 0.51f, EvenColumns, "")]
    [InlineData(4, 0.5f, EvenColumns, OddColumns)]
    [InlineData(7, 0.51f, OddColumns, "")]
    [InlineData(7, 0.5f, OddColumns, EvenColumns)]
    public void The_heros_column_is_struck_first_and_in_his_second_half_the_others_follow(
        int column,
        float health,
        string first,
        string second
    )
    {
        _hero.TeleportToGrid(_driver[column, 2]);
        Wound(health);
        Assert.Equal(first, NextWarning(area => area.X, _boss.skill1Attack));
        _driver.Run(0.9f);
        _boss.OnAttackTiming();
        Assert.Equal(second, NextWarning(area => area.X));
    }

    /// <summary>
    /// Row 8 is struck with the odd rows, although its number is even, because the pattern ends at
    /// row 7.
    /// </summary>
    [Theory]
    [InlineData(7, OddRows)]
    [InlineData(6, EvenRows)]
    [InlineData(8, OddRows)]
    public void The_heros_row_is_struck_first_too(int row, string expected)
    {
        _hero.TeleportToGrid(_driver[1, row]);
        Assert.Equal(expected, NextWarning(area => area.Y, _boss.skill2Attack));
    }

    [Fact]
    public void No_second_wave_comes_after_his_death()
    {
        Wound(0.4f);
        Assert.Equal(EvenColumns, NextWarning(area => area.X, _boss.skill1Attack));
        _boss.HealthSystem.ForceKill();
        _driver.Run(0.5f);
        // At 0.4 of his life a second wave would be due, so the empty text comes from his death.
        Assert.Equal("", NextWarning(area => area.X));
    }

    /// <summary>
    /// Here the bound itself does not count: at 0.3 nothing follows, at 0.29 the warning comes
    /// again in rows 7 and 8.
    /// </summary>
    [Theory]
    [InlineData(0.3f, "")]
    [InlineData(0.29f, "7 8")]
    public void Nearly_beaten_his_ring_closes_in(float health, string rows)
    {
        Wound(health);
        Assert.Equal("5 6 7 8", NextWarning(area => area.Y, _boss.skill3Attack));
        _driver.Run(0.8f);
        Assert.Equal(rows, NextWarning(area => area.Y));
    }

    [Fact]
    public void He_slides_to_the_heros_side_before_he_strikes_and_his_attack_ends_once()
    {
        int ends = 0;
        // He starts in column 4. A hero in column 6 draws him to 5 and one in column 1 to 3, while
        // for 5 and 4 he stands in the middle.
        foreach ((int hero, int boss) in (ReadOnlySpan<(int, int)>)[(6, 5), (5, 4), (4, 4), (1, 3)])
        {
            _hero.TeleportToGrid(_driver[hero, 2]);
            ends = 0;
            Assert.True(_boss.PerformAttackAction(_boss.skill4Attack, onAttackComplete: () => ends++));
            _driver.StepUntil(() => _boss.CurrentState == CharacterState.Attacking, maxSeconds: 1);
            // The slide must be over when the attack begins, and must not itself report the end of
            // the attack.
            Assert.Equal((boss, 0), (_boss.ThisGrid?.x, ends));
            _driver.Run(6.5f);
            Assert.Equal(1, ends);
        }
        // Somebody is in his way.
        _driver.Put<Enemy>("flower", 5, 8);
        // A hero on the right would draw him to column 5, where the flower stands. He stays in
        // column 3, where the last round left him, and strikes at once.
        _hero.TeleportToGrid(_driver[7, 2]);
        Assert.True(_boss.PerformAttackAction(_boss.skill4Attack));
        Assert.Equal((3, CharacterState.Attacking), (_boss.ThisGrid?.x, _boss.CurrentState));
    }

    void Wound(float health) => _boss.HealthSystem.SetCurrentHealth(_boss.HealthSystem.MaxHp * health, 0);

    /// <summary>The lines in which cells turn red within half a second; none for no cells.</summary>
    string NextWarning(Func<System.Numerics.Vector2, float> lineOf, AttackData? begun = null)
    {
        // Forgets the earlier areas, so that a first wave is not counted with the second.
        _warnings.Clear();
        if (begun is not null)
            Assert.True(_boss.PerformAttackAction(begun));
        // Stops after the first step that brings a warning, or after half a second. Areas that
        // turn red in a later step are therefore not part of the answer.
        for (double end = _driver.Game.Clock.Time + 0.5; _warnings.Count == 0 && _driver.Game.Clock.Time < end; )
            _driver.Step();
        return string.Join(' ', _warnings.Select(area => lineOf(area.Position)).Distinct().Order());
    }
}
