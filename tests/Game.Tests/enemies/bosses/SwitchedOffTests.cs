/*
 * Switches bosses off and on in the middle of an action, or leaves them without a hero for a
 * while, and checks that they take up the fight again. Each test places a boss and an immortal
 * hero on a bare board with the AI running, then waits for an attack within a time limit.
 */
using Xunit;

/// <summary>A room that is switched off and on again finds its boss as he was, and awake.</summary>
public sealed class SwitchedOffTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whoever_is_cut_off_in_a_blow_strikes_again()
    {
        var knight = _driver.Put<EnemyVoidKnight>("void-knight", 4, 6);
        _driver.PutImmortalHero(4, 4);
        _driver.StepUntil(() => knight.CurrentState == CharacterState.Attacking, maxSeconds: 6);
        SwitchOffAndOn(knight);
        _driver.StepUntil(() => knight.CurrentState == CharacterState.Attacking, maxSeconds: 6);
    }

    [Fact]
    public void Whoever_is_below_the_ground_then_comes_back()
    {
        var shark = _driver.Put<EnemyShadowShark>("shadow-shark", 4, 6);
        _driver.PutImmortalHero(4, 1);
        _driver.StepUntil(() => shark.IsVanished, maxSeconds: 12);
        SwitchOffAndOn(shark);
        // Being visible is not enough: its cell must name it as occupant too. A missing cell gives
        // null and fails the comparison.
        Assert.Equal((false, shark), (shark.IsVanished, shark.ThisGrid?.GridEntity));
        int before = shark.CurrentHp;
        shark.HealthSystem.TakeDamage(Fighters.Hit(50));
        Assert.True(shark.CurrentHp < before);
        _driver.StepUntil(() => shark.CurrentState == CharacterState.Attacking, maxSeconds: 8);
    }

    /// <summary>The hero may have been gone for a while.</summary>
    [Theory]
    [InlineData("void-knight")]
    [InlineData("golden-ghoul")]
    public void Whoever_has_seen_nobody_sees_a_hero_who_comes_later(string kind)
    {
        var boss = _driver.Put<EnemyBoss>(kind, 4, 6);
        // Three seconds pass with no hero on the board, so the boss has searched in vain before
        // one appears.
        _driver.Run(3);
        _driver.PutImmortalHero(4, 4);
        _driver.StepUntil(() => boss.CurrentState == CharacterState.Attacking, maxSeconds: 8);
    }

    /// <summary>
    /// Half a second of game time passes while the boss is off, so the rest of the game moves on
    /// without him.
    /// </summary>
    void SwitchOffAndOn(Enemy boss)
    {
        boss.Object.IsOn = false;
        _driver.Run(0.5f);
        boss.Object.IsOn = true;
    }
}
