using System.Numerics;
using Engine;

/// <summary>
/// A button that ignores presses until the player has had time to read what it does. Meanwhile it fills with its
/// colour. It fills slowly as long as it still waits for him to look up from the fight, since a button that stands
/// still seems to be locked for good.
/// </summary>
public sealed class FillingButton : Component
{
    const float MouseRests = 40;

    /// <summary>How far it fills while it waits, and how quickly. It never quite reaches that part.</summary>
    const float MostWaiting = 0.6f,
        WaitingSeconds = 1.5f;

    /// <summary>Darkens the part of the button that isn't filled yet.</summary>
    public required Image shade;

    Vector2 _mouseAt;
    float _waited;

    /// <summary>From 0 to 1. At 1 it can be pressed.</summary>
    public float Filled { get; set; }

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

    public void Begin() => Filled = _waited = 0;

    /// <summary>From now on, a mouse that already lies on the button doesn't point at it.</summary>
    public void ForgetMouse() => _mouseAt = Game.Of<Input>().MousePlace;

    protected override void Enabled()
    {
        Begin();
        ForgetMouse();
        // Behind the words of the button.
        shade.Object.Place = 0;
    }

    protected override void LateUpdate()
    {
        _waited += (MostWaiting - _waited) * Clock.StepSeconds / WaitingSeconds;
        shade.filled = (1 - _waited) * (1 - Filled);
    }

    bool LiesAt(Vector2 place) => Object.Need<Box>().AreaOnCanvas.Contains(place);
}
