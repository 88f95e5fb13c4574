using System.Numerics;
using Engine;

/// <summary>
/// A button that ignores presses until the player has had time to read what it does. Meanwhile it fills with its
/// colour, and trembles when it is pressed.
/// </summary>
public sealed class FillingButton : Component
{
    const float TrembleSeconds = 0.45f,
        TrembleDegrees = 5,
        MouseRests = 40;

    /// <summary>Darkens the part of the button that isn't filled yet.</summary>
    public required Image shade;

    Vector2 _mouseAt;

    /// <summary>From 0 to 1.</summary>
    public float Filled
    {
        get => 1 - shade.filled;
        set => shade.filled = 1 - value;
    }

    /// <summary>
    /// Whether the player has moved the mouse to the button since it appeared. Then a press is meant for the button,
    /// while a thumb may still be tapping there because of the fight.
    /// </summary>
    public bool IsPointedAt
    {
        get
        {
            Vector2 mouse = Game.Of<Input>().MousePlace;
            return Game.Own<LastHand>().Now == Hand.Mouse
                && Vector2.Distance(mouse, _mouseAt) > MouseRests
                && LiesAt(mouse);
        }
    }

    /// <summary>From now on, a mouse that already lies on the button doesn't point at it.</summary>
    public void ForgetMouse() => _mouseAt = Game.Of<Input>().MousePlace;

    public void Tremble()
    {
        Game.Tweens.Kill(this);
        this.Shake(TrembleDegrees, TrembleSeconds).InRealTime();
    }

    protected override void Enabled()
    {
        ForgetMouse();
        Game.Of<Input>().PointerDown += Answer;
        // Behind the words of the button.
        shade.Object.Place = 0;
    }

    protected override void Disabled()
    {
        Game.Of<Input>().PointerDown -= Answer;
        Game.Tweens.Kill(this);
        Object.LocalAngle = 0;
    }

    void Answer(int pointer, Vector2 place)
    {
        if (Filled < 1 && LiesAt(place))
            Tremble();
    }

    bool LiesAt(Vector2 place) => Object.Need<Box>().AreaOnCanvas.Contains(place);
}
