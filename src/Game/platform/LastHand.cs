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
        input.PointerDown += (pointer, _) => Take(pointer == InputEvent.Mouse ? Hand.Mouse : Hand.Finger);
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
