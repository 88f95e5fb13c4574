using Engine;

/// <summary>The game knows what the player holds down, and lets him walk when he has nothing else to do.</summary>
sealed class HandRules
{
    /// <summary>Keys carry a blessing also while none of them is down.</summary>
    [Rule("whatever is pressed is held down by somebody", 0.4f)]
    public string? Held(GameManager play)
    {
        Input input = Game.Of<Input>();
        return input.PointersDown > 0 || Array.Exists(Enum.GetValues<Key>(), input.IsDown) ? null
            : play.Object.Game.Screens.IsPressed && !DraggableIcon.Instance.IsHeld ? "A finger lies on the screen"
            : play.ActivePlayer is { thisController.IsPressed: true } ? "A direction is pressed"
            : null;
    }

    [Rule("the hero can walk in the camp when nothing is open", 5)]
    public string? Walks(GameManager play) =>
        Whereabouts.IsHome
        && play.ActivePlayer is not { thisController.Listens: true }
        && !play.Object.Game.Screens.Covers(CanvasFit.Middle)
            ? Whereabouts.Describe()
            : null;
}
