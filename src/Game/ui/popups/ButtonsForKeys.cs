using System.Numerics;
using Engine;

/// <summary>Which button is meant by whoever confirms with a key and has led the cursor to none.</summary>
sealed class ButtonsForKeys
{
    readonly List<MainButton> _main = [];

    /// <summary>As of the last look, in reach or not.</summary>
    public bool HasMain => _main.Count > 0;

    /// <summary>Null where the screen in front can't be closed now.</summary>
    public static Button? WayOut =>
        UIManager.Instance.CurrentOpenPopup?.closeButton is { IsInReach: true } close ? close : null;

    /// <summary>Nobody can have meant it yet.</summary>
    public static bool IsScreenTooNew =>
        UIManager.Instance.CurrentOpenPopup is { } newest
        && !Game.Current.Clock.IsRealOver(newest.CameAt + newest.SecondsUntilRead);

    /// <summary>A press anywhere goes on there.</summary>
    public static bool IsAnyKey(Button main) => main.keysPass || ElementsInReach.FillsWindow(main);

    public MainButton? FindMain()
    {
        _main.Clear();
        Game.Current.Tree.Root.GetAllInChildren(_main);
        return _main.Find(static button => button.IsInReach);
    }

    /// <summary>
    /// The one that the frame lies around by itself. Null where keys mean the game, and where a press anywhere goes on.
    /// </summary>
    public Button? FindOffered()
    {
        Vector2 middle = new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
        if (Game.Own<LastHand>().Now != Hand.Keys || !Game.Current.Screens.Covers(middle) || IsScreenTooNew)
            return null;
        PopupUI? screen = UIManager.Instance.CurrentOpenPopup;
        if (FindMain()?.Object.Get<Button>() is not { } main)
            // Once he has pressed it, one press more must not close the screen.
            return screen?.FirstForKeys as Button
                ?? (screen?.OfferedToKeys is { IsActive: true } pressed ? pressed : WayOut);
        if (IsAnyKey(main))
            return null;
        // Whoever only goes on leaves again. Who wants it steers there.
        if (main.Object.Get<Spends>() is not (null or { onlyTakes: true }))
            return WayOut;
        screen?.OfferedToKeys = main;
        return main;
    }
}
