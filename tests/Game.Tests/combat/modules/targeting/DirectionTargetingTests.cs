/*
 * Checks the targeting modules whose places depend on a direction: that of the blow, that from
 * caster to target, or a facing. The constructor puts the caster at (2, 2) and its target two
 * cells above, and the tests compare the places as text in the order they are returned. Order
 * therefore counts as much as position.
 */
using System.Numerics;
using Xunit;

public sealed class DirectionTargetingTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly Enemy _caster,
        _target;

    public DirectionTargetingTests()
    {
        (_caster, _target) = (_ground.PutEnemy(2, 2), _ground.PutEnemy(2, 4));
        // Left is neither the way to the target nor the way of a blow below, so a result shows
        // which of them was used.
        _caster.Direction = Direction.Left;
    }

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// The angle spans the whole fan, and the pellets run from one edge to the other: 30 gives -15,
    /// 0 and 15 degrees. The first lands at 2 + 2 × cos 15° = 3.93 and 2 - 2 × sin 15° = 1.48. A
    /// single pellet takes that first edge, not the middle.
    /// </summary>
    [Theory]
    [InlineData(3, 30, "3.93 1.48, 4 2, 3.93 2.52")]
    [InlineData(1, 30, "3.93 1.48")]
    [InlineData(2, 180, "2 0, 2 4")]
    [InlineData(2, 0, "4 2, 4 2")]
    public void A_fan_opens_around_the_aim(int pellets, float angle, string places) =>
        Assert.Equal(
            places,
            Found(new CasterShotgunSpreadTargetingModule { pelletCount = pellets, spreadAngle = angle }, new(1, 0, 0))
        );

    /// <summary>A plain attack hands over a place and no direction.</summary>
    [Fact]
    public void Without_a_way_it_aims_at_the_target_or_ahead()
    {
        var fan = new CasterShotgunSpreadTargetingModule { spreadAngle = 0, pelletCount = 1 };
        Assert.Equal("2 4", Places(fan.FindTargets(new(_caster.Object, _target.Object, new(9, 9, 0), isPoint: true))));
        // Caster and target are the same, so there is no way between them and the facing decides:
        // two cells to the left.
        Assert.Equal("0 2", Places(fan.FindTargets(new(_caster.Object, _caster.Object, new(9, 9, 0), isPoint: true))));
    }

    [Fact]
    public void Other_places_are_told_by_the_way_of_the_blow()
    {
        // The slanted way counts as right here, so the sides lie above and below the caster.
        Assert.Equal("2 3, 2 1", Found(new CasterSideTargetingModule(), new(0.7f, -0.7f, 0)));
        // (2, 5) is beyond the floor and is returned all the same.
        Assert.Equal("2 5, 2 3", Found(new TargetSideTargetingModule(), new(1, 0, 0)));
        Assert.Equal(
            "1 4, 3 4",
            Found(new TargetInDirectionTargetingModule { isInDirection = true, isBackInDirection = true }, new(1, 0, 0))
        );
        // The offset (0, 2) becomes (-2, 0), a quarter turn that fits the caster's facing. Turned
        // by the blow it would give 4 4.
        Assert.Equal(
            "0 4",
            Found(
                new TargetOffsetGridTargetingModule
                {
                    offset = new(0, 2),
                    targettingDirection = TargettingDirection.Local,
                },
                new(1, 0, 0)
            )
        );
        Assert.Equal("3 3", Found(new TargetOffsetGridTargetingModule { offset = new(1, -1) }, new(1, 0, 0)));
    }

    string Found(BaseTargetingModule module, Vector3 way) =>
        Places(module.FindTargets(new(_caster.Object, _target.Object, way)));

    /// <summary>Adding 0 makes a plain one of -0.</summary>
    static string Places(TargetingResult? found) =>
        string.Join(
            ", ",
            found.Positions.Select(place =>
                FormattableString.Invariant($"{Math.Round(place.X, 2) + 0:0.##} {Math.Round(place.Y, 2) + 0:0.##}")
            )
        );
}
