using Engine;

/// <summary>
/// What the player used last: keys, a mouse or a finger. Texts and signs follow it, since a text whose key ends in
/// ".keys" or ".mouse" takes the place of the usual one.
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
            Take(
                key switch
                {
                    Key.Touch => Hand.Finger,
                    Key.MouseLeft or Key.MouseRight or Key.MouseMiddle => Hand.Mouse,
                    _ => Hand.Keys,
                }
            );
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
