using System.Numerics;
using Engine;

/// <summary>
/// A finger that is moved by keys. To the screens it is one pointer more, which presses, and carries things from one
/// place to another.
/// </summary>
sealed class KeyFinger
{
    const int Finger = -1;
    const float LiftWay = 40;

    public Touchable? Carried { get; private set; }
    public bool IsPressing { get; private set; }

    static Screens Screens => Game.Current.Screens;

    /// <summary>Presses an element. One that can be carried is picked up at once.</summary>
    public void Press(Touchable element, Vector2 place)
    {
        IsPressing = true;
        Screens.Down(Finger, place);
        if (element.TakesDrag(Vector2.UnitX))
            Lift(element, place);
    }

    /// <param name="place">Null when it can't be reached any more.</param>
    public void Release(Vector2? place)
    {
        IsPressing = false;
        if (place is { } there)
            Screens.Up(Finger, there);
        else
            Screens.Lose(Finger);
    }

    /// <returns>False for something that stays where it is.</returns>
    public bool TryTake(Touchable element, Vector2 place)
    {
        Screens.Down(Finger, place);
        Lift(element, place);
        if (Carried is null)
            Screens.Lose(Finger);
        return Carried is not null;
    }

    public void MoveTo(Vector2 place)
    {
        if (Carried is not null)
            Screens.Move(Finger, place);
    }

    public void LayDown(Vector2 place)
    {
        Carried = null;
        Screens.Up(Finger, place);
    }

    public void Tap(Vector2 place)
    {
        Screens.Down(Finger, place);
        Screens.Up(Finger, place);
    }

    /// <summary>Ends every press, and puts back what is carried.</summary>
    public void LetGo()
    {
        if (Carried is not null || IsPressing)
            Screens.Lose(Finger);
        (Carried, IsPressing) = (null, false);
    }

    /// <summary>
    /// Notices when the screen has ended the carrying by itself. A hand would lift its finger then, but this one has
    /// nobody else to do so.
    /// </summary>
    public void Look()
    {
        if (Carried is { } carried && Screens.PointerOn(carried) is null)
            LetGo();
    }

    void Lift(Touchable element, Vector2 place)
    {
        Screens.Move(Finger, place + new Vector2(LiftWay, 0));
        Screens.Move(Finger, place);
        if (Screens.PointerOn(element) is not null)
            (Carried, IsPressing) = (element, false);
    }
}
