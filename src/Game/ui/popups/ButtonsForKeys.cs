using System.Numerics;
using Engine;

/// <summary>Finds the button that the confirming key presses as long as no key has led the frame anywhere.</summary>
sealed class ButtonsForKeys
{
    readonly List<MainButton> _main = [];

    /// <summary>Whether the last search has found a main button, in reach or not.</summary>
    public bool HasMain => _main.Count > 0;

    /// <summary>The way out of the screen in front, or one step back; null while it can't be pressed.</summary>
    public static Button? WayOut =>
        UIManager.Instance.CurrentOpenPopup?.WayBackForKeys is { IsInReach: true } back ? back : null;

    /// <summary>True while the screen in front is so new that no press can be meant for it.</summary>
    public static bool IsScreenTooNew =>
        UIManager.Instance.CurrentOpenPopup is { } newest
        && !Game.Current.Clock.IsRealOver(newest.CameAt + newest.SecondsUntilRead);

    /// <summary>True for a main button that any press on its screen means.</summary>
    public static bool IsAnyKey(Button main) => main.keysPass || ElementsInReach.FillsWindow(main);

    public MainButton? FindMain()
    {
        _main.Clear();
        Game.Current.Tree.Root.GetAllInChildren(_main);
        return _main.Find(static button => button.IsInReach);
    }

    /// <summary>
    /// Offers the button around which the frame lies by itself; its screen remembers a main button. Null where keys
    /// lead the hero, and where any press goes on.
    /// </summary>
    public Button? Offer()
    {
        Vector2 middle = new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
        if (Game.Own<LastHand>().Now != Hand.Keys || !Game.Current.Screens.Covers(middle) || IsScreenTooNew)
            return null;
        PopupUI? screen = UIManager.Instance.CurrentOpenPopup;
        if (FindMain()?.Object.Get<Button>() is not { } main)
            // The main button was pressed already, and one press more must not close the screen.
            return screen?.FirstForKeys as Button
                ?? (screen?.OfferedToKeys is { IsActive: true } pressed ? pressed : WayOut);
        if (IsAnyKey(main))
            return null;
        // A button that spends something is only pressed by players who lead the frame there.
        if (main.Object.Get<Spends>() is not (null or { onlyTakes: true }))
            return WayOut;
        screen?.OfferedToKeys = main;
        return main;
    }
}
