/*
 * Starts and stops the runner that favours one attack direction, and checks both the modifiers
 * that it sets and the on-screen pad that shows it. The constructor opens the canvas that holds
 * the pad, and sets a stage in which the runner may work. The direction is read from the static
 * KarmaRuntimeModifiers, and the pad from the VirtualController, whose look also depends on
 * whether keys or a finger were used last.
 */
using Engine;
using Xunit;

/// <summary>Normal attacks hurt more in one direction, which changes every three seconds.</summary>
public sealed class KarmaDirectionalEnforceRunnerTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly VirtualController _pad;
    readonly Picture _strong;
    readonly KarmaDirectionalEnforceSpriteSet _pictures;

    public KarmaDirectionalEnforceRunnerTests()
    {
        _game.Driver.Open<FixedCanvasManager>();
        // The pad can be hidden when nobody touches the screen, so inactive objects are searched
        // too.
        _pad = _game.Driver.Find<VirtualController>(alsoInactive: true);
        _strong = _game.Driver.Content.Get<Picture>("ui/touch-up-strong");
        _pictures = new()
        {
            up = _strong,
            down = _strong,
            left = _strong,
            right = _strong,
        };
        _game.Save.Progress.currentStage = StageType.Prison;
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void In_the_camp_no_direction_is_better()
    {
        _game.Save.Progress.currentStage = StageType.Camp;
        KarmaDirectionalEnforceRunner.StartEnforcement(_pictures);
        Assert.Null(KarmaRuntimeModifiers.EnforcedBasicAttackDirection);
    }

    /// <summary>A second card of the kind begins with the first direction again.</summary>
    [Fact]
    public void The_better_direction_goes_round_and_players_with_keys_see_it_too()
    {
        // The second start comes while the last direction of the first round is still Up, and must
        // begin the same order anew: up, left, down, right, up.
        for (int cards = 0; cards < 2; cards++)
        {
            KarmaDirectionalEnforceRunner.StartEnforcement(_pictures);
            foreach (
                Direction way in (ReadOnlySpan<Direction>)
                    [Direction.Up, Direction.Left, Direction.Down, Direction.Right, Direction.Up]
            )
            {
                // The key press makes the game treat him as a player with keys, for whom the pad
                // would otherwise be hidden.
                _game.Driver.Press(Key.A);
                Assert.Equal(way, KarmaRuntimeModifiers.EnforcedBasicAttackDirection);
                Assert.Equal(1.3f, KarmaRuntimeModifiers.GetDirectionalBasicAttackMultiplier(way));
                Assert.True(_pad.upButton.IsActive);
                // All four directions share one picture here, so the up button may show it only
                // while up is the better direction.
                Assert.Equal(way == Direction.Up, _pad.upButton.face.picture == _strong);
                // This falls just short of the three seconds, and the press in the next round
                // takes the rest.
                _game.Driver.Run(2.95f);
            }
        }
    }

    /// <summary>Who steers by keys needs no large ones on the screen, which would hide a part of the room.</summary>
    [Fact]
    public void The_pad_is_small_where_it_only_shows_the_direction()
    {
        KarmaDirectionalEnforceRunner.StartEnforcement(_pictures);
        float byKeys = Width(() => _game.Driver.Press(Key.A)),
            byFinger = Width(() => _game.Driver.Tap(_game.Driver.PlaceOf(_pad.upButton)));
        // By keys the button is at most half as wide as by finger. The lower bound of 1 rules out
        // a button without any width.
        Assert.InRange(byKeys, 1, byFinger / 2);

        float Width(Action press)
        {
            press();
            _game.Driver.Run(0.1f);
            return _pad.upButton.Object.Need<Box>().AreaOnCanvas.Size.X;
        }
    }

    [Fact]
    public void When_it_ends_the_pad_looks_as_before()
    {
        Picture usual = _pad.upButton.face.picture;
        KarmaDirectionalEnforceRunner.StartEnforcement(_pictures);
        _game.Driver.Press(Key.A);
        Assert.Equal((_strong, true), (_pad.upButton.face.picture, _pad.upButton.IsActive));
        KarmaDirectionalEnforceRunner.StopEnforcement();
        // The pad follows the last input, so a key is pressed again before its look is compared
        // with the start.
        _game.Driver.Press(Key.A);
        Assert.Equal((usual, false), (_pad.upButton.face.picture, _pad.upButton.IsActive));
        Assert.Equal(
            (null, 0),
            (KarmaRuntimeModifiers.EnforcedBasicAttackDirection, KarmaRuntimeModifiers.EnforcedBasicAttackPercent)
        );
    }
}
