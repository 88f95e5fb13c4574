using Engine;

/// <summary>
/// What the player used last. Texts and signs speak of that: one for keys has a key that ends in ".keys", one for a
/// mouse in ".mouse".
/// </summary>
public sealed class LastHand
{
    public LastHand()
    {
        // Until he has pressed anything.
        Take(Hand.Mouse);
        Input input = Game.Of<Input>();
        bool walksByKeys = false;
        input.PointerDown += (pointer, place) =>
        {
            if (pointer != InputEvent.Mouse)
                Take(Hand.Finger);
            // Whoever walks by keys and clicks something in the room goes on with keys: he needs no pad. Who clicks
            // again without a step between walks by clicks.
            else if (!walksByKeys || Game.Current.Screens.Covers(place))
                Take(Hand.Mouse);
            walksByKeys = false;
        };
        Game.Of<PlayerInputAction>().Move.Began += _ => walksByKeys = true;
        input.KeyPressed += key =>
        {
            if (key is not (Key.Touch or Key.MouseLeft))
                Take(Hand.Keys);
        };
    }

    public Hand Now { get; private set; }

    void Take(Hand hand)
    {
        Now = hand;
        Game.Of<Texts>().Form = hand switch
        {
            Hand.Keys => "keys",
            Hand.Mouse => "mouse",
            _ => "",
        };
    }
}

public enum Hand
{
    Keys = 0,
    Mouse = 1,
    Finger = 2,
}
