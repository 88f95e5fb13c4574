using Engine;

/// <summary>
/// What the player used last: keys, a mouse or a finger. Texts and signs follow it: if a text also exists under its key
/// with ".keys" or ".mouse" at the end, that version is shown. On a game pad, whose arrows are meant like those on the
/// screen, the end is ".pad".
/// </summary>
public sealed class LastHand
{
    const string StoredAs = "last_hand";

    readonly KeyValueStore _store = Game.Of<KeyValueStore>();

    public LastHand()
    {
        // What the player used when he left the game counts until he has pressed anything.
        Take((Hand)_store.GetInt(StoredAs, (int)Hand.Mouse));
        Input input = Game.Of<Input>();
        input.PointerDown += (pointer, _) => Take(pointer == InputEvent.Mouse ? Hand.Mouse : Hand.Finger);
        input.KeyPressed += key =>
            Take(
                key switch
                {
                    Key.Touch => Hand.Finger,
                    Key.MouseLeft or Key.MouseRight or Key.MouseMiddle => Hand.Mouse,
                    _ => Hand.Keys,
                },
                isPad: key >= Key.ControllerSouth
            );
    }

    public Hand Now { get; private set; }

    void Take(Hand hand, bool isPad = false)
    {
        Now = hand;
        _store.SetInt(StoredAs, (int)hand);
        Game.Of<Texts>().Form = hand switch
        {
            Hand.Keys => isPad ? "pad" : "keys",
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
