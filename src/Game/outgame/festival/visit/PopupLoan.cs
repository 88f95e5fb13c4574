using Engine;

/// <summary>
/// Moves the canvas of the game's popups in front of a song and hides the popups that were open, until
/// <see cref="GiveBack"/>.
/// </summary>
sealed class PopupLoan
{
    readonly Canvas _canvas;
    readonly int _order;
    readonly List<(PopupUI Popup, float Alpha)> _unseen = [];

    /// <param name="order">The new order of the canvas; null to leave it where it is.</param>
    /// <param name="spared">The one popup that stays visible.</param>
    public PopupLoan(PopupCanvasManager popups, int? order, PopupUI? spared)
    {
        _canvas = popups.Object.Need<Canvas>();
        _order = _canvas.order;
        _canvas.order = order ?? _canvas.order;
        var all = new List<PopupUI>();
        popups.Object.GetAllInChildren(all);
        foreach (PopupUI popup in all)
        {
            if (popup == spared)
                continue;
            _unseen.Add((popup, popup.canvasGroup.alpha));
            popup.canvasGroup.alpha = 0;
        }
    }

    public void GiveBack()
    {
        if (_canvas.IsAlive)
            _canvas.order = _order;
        foreach ((PopupUI popup, float alpha) in _unseen)
            if (popup.IsAlive)
                popup.canvasGroup.alpha = alpha;
    }
}
