/*
 * Pushes one box about a floor of 5 by 5 cells and checks where it comes to stand. The constructor
 * puts the box on (2, 2) and makes a hero who serves only as the attacker. Blow builds his hits
 * from a wave number and a direction, and the tests read the result from the box's cell or from a
 * pad.
 */
using System.Numerics;
using Xunit;

public sealed class SokobanBoxTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    /// <summary>
    /// Shared by the blows that Blow makes, so they count as one attack and only a new wave number
    /// pushes again.
    /// </summary>
    readonly AttackData _blow = new() { damageRate = 1, isNormalAttack = true };
    readonly SokobanBox _box;
    readonly Player _hero;

    public SokobanBoxTests()
    {
        _box = _ground.Put(new SokobanBox(), 2, 2);
        _hero = _ground.Make(new Player { data = new() });
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void It_is_on_its_cell_again_when_the_hero_comes_back()
    {
        _box.Object.IsOn = false;
        Assert.Null(_ground[2, 2].GridEntity);
        _box.Object.IsOn = true;
        Assert.Same(_box, _ground[2, 2].GridEntity);

        // Only one step runs after the push before the box goes off and on. It must come back
        // exactly on (3, 2), neither on its first cell nor on the way.
        _box.TryPush(Vector3.UnitX);
        _ground.Step();
        _box.Object.IsOn = false;
        _box.Object.IsOn = true;
        Assert.Equal((_ground[3, 2], new Vector2(3, 2)), (_box.ThisGrid, _box.Object.Position));
    }

    [Fact]
    public void A_pad_is_lit_while_a_box_stands_on_it()
    {
        SokobanGoal pad = _ground.Put<SokobanGoal>("box-pad", 3, 2);
        int changes = 0;
        // Counts each change: box arrives 1, box off 2, box on 3, pad off 4, pad on 5, box pushed
        // away 6.
        pad.ActiveChanged += _ => changes++;
        _box.TakeDamage(Blow(1, Vector3.UnitX));
        Assert.Equal((true, true, 1), (pad.IsActive, pad.mark.IsOn, changes));
        _box.Object.IsOn = false;
        Assert.False(pad.IsActive);
        _box.Object.IsOn = true;
        Assert.True(pad.IsActive);
        pad.Object.IsOn = false;
        Assert.Equal((false, 4), (pad.IsActive, changes));
        pad.Object.IsOn = true;
        _box.TakeDamage(Blow(2, Vector3.UnitX));
        Assert.Equal((false, false, 6), (pad.IsActive, pad.mark.IsOn, changes));
    }

    /// <summary>
    /// (-1, 0.5) goes along x, the longer side. (1, 1) ends on (2, 3), so y wins a tie, and (0, 0)
    /// moves nothing.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 3, 2)]
    [InlineData(-1, 0.5f, 1, 2)]
    [InlineData(1, 1, 2, 3)]
    [InlineData(0, -1, 2, 1)]
    [InlineData(0, 0, 2, 2)]
    public void A_blow_pushes_it_along_the_longer_side(float x, float y, int toX, int toY)
    {
        _box.TakeDamage(Blow(1, new(x, y, 0)));
        Assert.Same(_ground[toX, toY], _box.ThisGrid);
        _box.BreakObstacle();
        Assert.True(_box.IsAlive);
    }

    /// <summary>Whoever pushed two of them there, side by side, could never leave the room.</summary>
    [Fact]
    public void It_never_comes_to_stand_before_a_way_out()
    {
        // The cell the box would enter, (3, 2), is free. It is refused only because the portal
        // lies right behind it.
        Portal way = _ground.Put(new Portal(), 4, 2);
        _box.TakeDamage(Blow(1, Vector3.UnitX));
        Assert.Same(_ground[2, 2], _box.ThisGrid);
        way.GridClear();
        // A new wave, so the push counts whether or not the refused blow used up wave 1.
        _box.TakeDamage(Blow(2, Vector3.UnitX));
        Assert.Same(_ground[3, 2], _box.ThisGrid);
    }

    [Fact]
    public void One_wave_pushes_once_and_only_the_hero_s_normal_blows_do()
    {
        Vector3 right = Vector3.UnitX;
        // Each of these three differs from a proper blow in one point: its source, its attacker or
        // its kind. They carry wave 1 like the loop below, which still moves the box, so a refused
        // blow must not use up the wave.
        _box.TakeDamage(Blow(1, right) with { IsFromTrap = true });
        _box.TakeDamage(Blow(1, right) with { Attacker = _ground.Put(new Dummy(), 0, 0).Object });
        _box.TakeDamage(
            Blow(1, right) with
            {
                AttackData = new() { damageRate = 1, isSkillAttack = true },
            }
        );
        Assert.Same(_ground[2, 2], _box.ThisGrid);

        for (int touch = 0; touch < 3; touch++)
            _box.TakeDamage(Blow(1, right));
        Assert.Same(_ground[3, 2], _box.ThisGrid);
        _box.TakeDamage(Blow(2, right));
        Assert.Same(_ground[4, 2], _box.ThisGrid);
        // The world ends here.
        _box.TakeDamage(Blow(3, right));
        Assert.Same(_ground[4, 2], _box.ThisGrid);

        _box.Object.IsOn = false;
        Assert.False(_ground[4, 2].HasMainObject());
    }

    [Fact]
    public void The_first_wave_of_another_attack_pushes_it_too()
    {
        _box.TakeDamage(Blow(1, Vector3.UnitX));
        // The wave number and the values are the same, but the AttackData is another instance. A
        // wave is therefore known by its attack and its number together.
        _box.TakeDamage(
            Blow(1, Vector3.UnitX) with
            {
                AttackData = new() { damageRate = 1, isNormalAttack = true },
            }
        );
        Assert.Same(_ground[4, 2], _box.ThisGrid);
    }

    DamageInfo Blow(int wave, Vector3 way) =>
        new()
        {
            Attacker = _hero.Object,
            HitWaveSerial = wave,
            IncomingDirection = way,
            AttackData = _blow,
        };
}
