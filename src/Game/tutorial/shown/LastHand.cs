using Engine;

/// <summary>What the player used last: a finger, or keys and mouse. Lessons speak of that.</summary>
public sealed class LastHand
{
    public LastHand()
    {
        if (Game.Find<Input>() is not { } input) return;
        input.PointerDown += (pointer, _) => IsFinger = pointer != InputEvent.Mouse;
        input.KeyPressed += key => { if (key is not (Key.Touch or Key.MouseLeft)) IsFinger = false; };
    }

    public bool IsFinger { get; private set; }
}
