/*
 * Moves a figure one cell at a time. Keys and pointer both leave a wish in _next, and Update turns
 * it into a step once the previous one has ended. With no wish waiting, the direction still held
 * is used, so holding a key keeps the figure walking.
 */
using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Walks from cell to cell by keys, mouse or touch, to try rooms before there is a fight.</summary>
public sealed class PlaygroundHero : Component
{
    const float StepSeconds = 0.22f;

    public required Figure figure;

    InputDirection? _direction;
    Vector2 _next;
    Routine? _step;

    protected override void Created()
    {
        Input input = Game.Of<Input>();
        _direction = new InputDirection(
            input.Add("up", Key.W, Key.Up, Key.ControllerUp, Key.StickUp), input.Add("down", Key.S, Key.Down, Key.ControllerDown, Key.StickDown),
            input.Add("left", Key.A, Key.Left, Key.ControllerLeft, Key.StickLeft), input.Add("right", Key.D, Key.Right, Key.ControllerRight, Key.StickRight));
        // Remembers a press made during a step or released before the next update, which Way alone
        // would miss.
        _direction.Began += way => _next = way;
        input.PointerDown += (_, place) => Point(place);
    }

    protected override void Update()
    {
        if (_step is { HasEnded: false }) return;
        Vector2 way = _next != Vector2.Zero ? _next : _direction?.Way ?? Vector2.Zero;
        _next = Vector2.Zero;
        if (way == Vector2.Zero) return;
        // Steps up or down keep the side that the figure faced before.
        if (way.X != 0) figure.mirror = way.X > 0;
        Vector2 to = Object.LocalPosition + way;
        if (Object.GetInParents<Playground>() is { } room && room.IsInside(to)) _step = Run(Co_Step(to));
    }

    void Point(Vector2 place)
    {
        if (Game.Screens.Covers(place) || Game.Drawing.Camera is not { } camera) return;
        Vector2 way = camera.ToWorld(place) - Object.Position;
        // Takes the longer axis, so a click at (2, -1) from the figure means one step right. Equal
        // lengths go up or down.
        _next = MathF.Abs(way.X) > MathF.Abs(way.Y) ? new(MathF.Sign(way.X), 0) : new(0, MathF.Sign(way.Y));
    }

    IEnumerator Co_Step(Vector2 to)
    {
        figure.Play("walk");
        Object.Get<CharacterAudio>()?.PlayMoveSound();
        figure.order = Rows.Order(to.Y, 5);
        yield return Object.MoveTo(to, StepSeconds).With(Ease.Linear);
        // While a direction is held the walk goes on, so the figure doesn't flash into idle
        // between two cells.
        if (_direction?.Way == Vector2.Zero) figure.Play("idle");
    }
}
