using System.Numerics;
using Engine;

/// <summary>Finds the button that the confirming key presses as long as keys haven't led the frame anywhere.</summary>
sealed class ButtonsForKeys
{
    /// <summary>
    /// Where no way leads out, a player who has pressed nothing for so long doesn't press on from a fight.
    /// </summary>
    const float CalmSeconds = 2;

    readonly List<MainButton> _main = [];

    /// <summary>Whether the last search has found a main button, in reach or not.</summary>
    public bool HasMain => _main.Count > 0;

    /// <summary>
    /// The button that leads out of the open screen, or one step back; null while it can't be pressed.
    /// </summary>
    public static Button? WayOut =>
        UIManager.Instance.CurrentOpenPopup?.WayBackForKeys is { IsInReach: true } back ? back : null;

    /// <summary>True for a main button that any key presses.</summary>
    public static bool IsAnyKey(Button main) => main.keysPass || ElementsInReach.FillsWindow(main);

    public Button? FindMain()
    {
        _main.Clear();
        Game.Current.Tree.Root.GetAllInChildren(_main);
        return _main.Find(static button => button.IsInReach)?.Object.Need<Button>();
    }

    /// <summary>
    /// The button around which the frame lies before keys have led it anywhere. Null where keys lead the hero, and
    /// where any key presses the main button. If it is the main button, the open screen remembers it.
    /// </summary>
    public Button? Offer()
    {
        Vector2 middle = CanvasFit.Middle;
        PopupUI? screen = UIManager.Instance.CurrentOpenPopup;
        if (
            Game.Own<LastHand>().Now != Hand.Keys
            || !Game.Current.Screens.Covers(middle)
            || screen is { IsUnread: true }
        )
            return null;
        if (FindMain() is not { } main)
            // The main button may have been pressed already, and then one press more must not close the screen.
            return screen?.FirstForKeys as Button
                ?? (screen?.OfferedToKeys is { IsActive: true } pressed && IsSeen(pressed) ? pressed : WayOut);
        if (IsAnyKey(main))
            return null;
        if (Spends.MustBeAimedAt(main))
            return WayOut ?? (Game.Own<RestingHands>().HaveRestedFor(CalmSeconds) ? main : null);
        screen?.OfferedToKeys = main;
        return main;
    }

    /// <summary>False when another part of the screen lies over the button. It may be locked.</summary>
    static bool IsSeen(Button button) =>
        Game.Current.Screens.Under(ElementsInReach.AreaOf(button).Middle)?.IsIn(button.Object) == true;
}
