/*
 * Fires attacks from the real content at a foe one cell away and follows the foe's health. Shoot
 * sends the attack and looks up its executor, then the tests step the game until something happens
 * or a time limit runs out.
 */
using System.Numerics;
using Xunit;

/// <summary>Attacks as the content has them, from a hero to a foe.</summary>
public sealed class ShotTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;
    readonly Enemy _foe;

    public ShotTests() => (_hero, _foe) = (_driver.Put<Player>("warrior", 1, 4), _driver.Put<Enemy>("panic", 2, 4));

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("arrow")]
    [InlineData("fireball")]
    [InlineData("boomerang")]
    public void It_hurts_and_hangs_in_the_air_while_a_popup_is_open(string attack)
    {
        ModuleExecutor shot = Shoot(attack);
        _driver.Find<GameManager>().onPopupOpen = true;
        Vector2 place = shot.Object.Position;
        _driver.Run(0.5f);
        // Half a second would be enough to move or hurt, so both values staying put shows that the
        // popup holds the shot.
        Assert.Equal((place, _foe.MaxHp), (shot.Object.Position, _foe.CurrentHp));
        _driver.Find<GameManager>().onPopupOpen = false;
        _driver.StepUntil(() => _foe.CurrentHp < _foe.MaxHp, maxSeconds: 1);
        _driver.StepUntil(() => !shot.IsActive, maxSeconds: 3);
    }

    [Theory]
    [InlineData("fireball", StatusType.Burn)]
    [InlineData("poison-cloud", StatusType.Poison)]
    public void Fire_and_poison_hurt_on_after_it(string attack, StatusType status)
    {
        ModuleExecutor shot = Shoot(attack);
        _driver.StepUntil(() => _foe.ConditionHandler.HasStatus(status), maxSeconds: 2);
        _driver.StepUntil(() => !shot.IsActive, maxSeconds: 4);
        // Read only once the shot is gone, so that a later loss comes from the status and not from
        // another hit.
        int health = _foe.CurrentHp;
        _driver.StepUntil(() => _foe.CurrentHp < health, maxSeconds: 2);
    }

    ModuleExecutor Shoot(string attack)
    {
        _hero.AttackSystem.GenerateAttack(
            _driver.Content.Get<AttackData>(attack),
            _hero,
            targetingResult: new([_foe.Vector3Pos])
        );
        // Looked up by type, so it relies on this being the one flight in the scene.
        return _driver.Find<ModuleExecutor>();
    }
}
