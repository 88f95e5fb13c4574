/*
 * Checks that presses of keys, fingers and the mouse are told with the moment they happened, not
 * with that of the step that handles them. Events are fed at fractions of a step, a step of the
 * driver hands them on, and the callback writes each into _told as a direction and that fraction.
 * So "Left 0.4" is a press four tenths into the step.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class MoonCollectTimestampInputTests : IDisposable
{
    const double Step = Clock.StepSeconds;

    readonly GameDriver _driver = GameDriver.Start();
    readonly List<string> _told = [];
    readonly MoonCollectTimestampInput _presses;
    readonly double _now;

    public MoonCollectTimestampInputTests()
    {
        _presses = new((direction, time) => _told.Add($"{direction} {(time - _now) / Step:0.#}"));
        // The zero from which both the fed times and the told ones are counted, so it is taken
        // before the first event.
        _now = _driver.Game.Clock.RealTime;
    }

    [Fact]
    public void Every_press_has_its_own_moment_also_within_one_step()
    {
        // One key of a direction is held while the other is pressed, and one is pressed twice.
        Feed(0.1, InputKind.KeyDown, Key.W);
        Feed(0.3, InputKind.KeyDown, Key.Up);
        Feed(0.4, InputKind.KeyDown, Key.Pad4);
        Feed(0.5, InputKind.KeyUp, Key.Pad4);
        Feed(0.7, InputKind.KeyDown, Key.Pad4);
        // Q belongs to no direction, so it is missing below, as is the release at 0.5.
        Feed(0.8, InputKind.KeyDown, Key.Q);
        _driver.Step();
        Assert.Equal(["Up 0.1", "Up 0.3", "Left 0.4", "Left 0.7"], _told);
    }

    [Fact]
    public void Fingers_and_the_mouse_press_what_lies_under_them()
    {
        // Scaled by 10, this area reaches to 100 and overlaps the next one from 50 on. At 99 Right
        // is told, at 100 Left, and at 150 neither, so the far edge lies outside an area.
        _presses.SetArea(MoonCollectDirection.Right, new Area(new(0, 0), new(10, 10)), Matrix3x2.CreateScale(10));
        _presses.SetArea(MoonCollectDirection.Left, new Area(new(50, 0), new(100, 100)), Matrix3x2.Identity);
        Touch(0.1, 1, new(99, 50));
        Touch(0.2, 2, new(100, 50));
        Touch(0.3, 3, new(150, 50));
        // Some systems tell each touch a second time, as a press of the mouse.
        Touch(0.4, InputEvent.Mouse, new(20, 20));
        _driver.Step();
        Assert.Equal(["Right 0.1", "Left 0.2"], _told);
        // Once the fingers are lifted, a press of the mouse counts again.
        for (int finger = 0; finger <= 3; finger++)
            _driver.Lift(finger, default);
        _told.Clear();
        _driver.Touch(InputEvent.Mouse, new(20, 20));
        Assert.Single(_told);
    }

    [Fact]
    public void Once_given_back_it_hears_nothing()
    {
        _presses.Dispose();
        _driver.Press(Key.W);
        Assert.Empty(_told);
    }

    /// <summary>
    /// Runs after each test, also after the one that has disposed of _presses itself, so a second
    /// disposal must do no harm.
    /// </summary>
    public void Dispose()
    {
        _presses.Dispose();
        _driver.Dispose();
    }

    void Feed(double part, InputKind kind, Key key) => _driver.Input.Feed(new(_now + part * Step, kind, key));

    void Touch(double part, int finger, Vector2 place) =>
        _driver.Input.Feed(new(_now + part * Step, InputKind.PointerDown, Pointer: finger, Place: place));
}
