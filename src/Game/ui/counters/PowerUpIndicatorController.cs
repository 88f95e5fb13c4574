using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Announces that the hero has become stronger, and by how much. Code that may raise his power asks
/// <see cref="CombatPowerSnapshots"/> for it before the change, and calls
/// <see cref="TryNotifyCombatIncreaseFromSnapshot"/> after it.
/// </summary>
public sealed class PowerUpIndicatorController : Component
{
    const float RibbonScaleDuration = 0.3f,
        PanelPopDuration = 0.3f,
        PostCompleteHoldDuration = 1;

    public required Box ribbonTransform,
        panelTransform,
        arrowTransform;
    public required Text mainValueText,
        subValueText;
    public float mergeDuration = 1,
        arrowPopupDuration = 0.3f;

    /// <summary>The heroes whose gain is still to be announced in the camp, with their power before it.</summary>
    readonly Dictionary<PlayerType, int> _untold = [];
    Sequence? _showing;

    /// <summary>The screen that is open, and the part of it over which the announcement lies, if it has one.</summary>
    PopupUI? _screen;
    SceneObject? _over;
    int _before;
    bool _isRead;

    /// <summary>Shows nothing unless the hero's power has risen.</summary>
    public static void TryNotifyCombatIncreaseFromSnapshot(int combatPowerBefore)
    {
        GameManager.Instance.ActivePlayer?.AttributeSystem.ForceRecalculate();
        if (CombatPowerSnapshots.TryRoundActiveCombatPower(out int after))
            PopupCanvasManager.Instance.powerUpIndicator.Show(combatPowerBefore, after);
    }

    /// <summary>
    /// Announces the gain once the camp is seen again. Until then the player looks at the screen that brought it.
    /// Several gains of one hero are announced as one.
    /// </summary>
    public static void TellInCamp(int combatPowerBefore)
    {
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        PowerUpIndicatorController indicator = hub.powerUpIndicator;
        bool isWaiting = indicator._untold.Count > 0;
        indicator._untold.TryAdd(GameManager.Instance.currentPlayerType, combatPowerBefore);
        if (!isWaiting)
            hub.Run(indicator.Co_TellInCamp());
    }

    public void Show(int combatPowerBefore, int combatPowerAfter)
    {
        if (combatPowerBefore >= combatPowerAfter)
            return;
        _showing?.Kill();
        Object.IsOn = true;
        _before = combatPowerBefore;
        _isRead = false;
        Place();
        ribbonTransform.Object.LocalScale = new(1, 0);
        panelTransform.Object.LocalScale = arrowTransform.Object.LocalScale = default;
        Count(0);
        _showing = Game
            .Tweens.Sequence(this)
            .Append(ribbonTransform.Object.ScaleTo(1, RibbonScaleDuration).With(Ease.Linear))
            .Append(
                // The gain is read as soon as it stands there. Told again, it would seem to be another one.
                panelTransform.Object.ScaleTo(1, PanelPopDuration).With(Ease.OutBack).OnCompleted(() => _isRead = true)
            )
            .Append(Game.Tweens.Run(this, mergeDuration, Count).With(Ease.Linear))
            .Append(arrowTransform.Object.ScaleTo(1, arrowPopupDuration).With(Ease.OutBack))
            .Wait(PostCompleteHoldDuration)
            .Append(ribbonTransform.Object.ScaleTo(new Vector2(1, 0), RibbonScaleDuration).With(Ease.Linear))
            .Join(panelTransform.Object.ScaleTo(0, RibbonScaleDuration).With(Ease.Linear));
        _showing.InRealTime().OnCompleted(() => Object.IsOn = false);

        void Count(float part)
        {
            int shown = (int)Math.Round(combatPowerBefore + ((double)combatPowerAfter - combatPowerBefore) * part);
            mainValueText.Value = CombatPowerDisplayFormat.Format(shown);
            subValueText.Value = CombatPowerDisplayFormat.FormatDelta(combatPowerAfter - shown);
            subValueText.Object.IsOn = shown < combatPowerAfter;
        }
    }

    /// <summary>
    /// Moves the announcement when a screen opens or closes. On a screen that has no room for it, it ends, and is shown
    /// again in the camp unless the player has read it.
    /// </summary>
    protected override void LateUpdate()
    {
        if (UIManager.Instance.CurrentOpenPopup == _screen && _over is not { IsActive: false })
            return;
        Place();
        if (_screen is null || _over is not null)
            return;
        _showing?.Kill();
        Object.IsOn = false;
        if (!_isRead)
            TellInCamp(_before);
    }

    IEnumerator Co_TellInCamp()
    {
        try
        {
            yield return Wait.Until(static () =>
                UIManager.Instance.CurrentOpenPopup is null
                && !UIManager.Instance.IsTransitioning
                && FixedCanvasManager.InstanceOrNone is { panels.IsCampShown: true }
            );
            // The player may have switched to a hero who has gained nothing.
            if (_untold.TryGetValue(GameManager.Instance.currentPlayerType, out int before))
                TryNotifyCombatIncreaseFromSnapshot(before);
        }
        finally
        {
            _untold.Clear();
        }
    }

    /// <summary>
    /// Lays the announcement over the hero's power if the open screen shows that, or else over its
    /// <see cref="PowerUpSpot"/>.
    /// </summary>
    void Place()
    {
        Box own = Object.Need<Box>();
        own.Shift = default;
        Object.LocalScale = new(1);
        _over = null;
        _screen = UIManager.Instance.CurrentOpenPopup;
        Component? seen = _screen?.Object.GetInChildren<CombatPowerCount>()
            ?? (Component?)_screen?.Object.GetInChildren<PowerUpSpot>();
        if (seen is null)
            return;
        _over = seen.Object;
        Box number = _over.Need<Box>();
        Object.LocalScale = new(number.AreaOnCanvas.Size.X / number.Size.X);
        panelTransform.LayoutNow();
        Area over = number.AreaOnCanvas,
            panel = panelTransform.AreaOnCanvas;
        // Not lower than the number: below it stand the stats that have just risen.
        own.Shift = new(over.Middle.X - panel.Middle.X, over.Least.Y - panel.Least.Y);
    }
}
