using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Tells that the hero has become stronger, and by how much. Whoever may raise the power asks
/// <see cref="CombatPowerSnapshots"/> before the change and calls <see cref="TryNotifyCombatIncreaseFromSnapshot"/>
/// after it.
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

    /// <summary>The power of each hero before his rises that wait for the camp.</summary>
    readonly Dictionary<PlayerType, int> _untold = [];
    Sequence? _showing;
    SceneObject? _over;
    PopupUI? _screen;
    int _before;
    bool _isRead;

    /// <summary>Shows nothing unless the hero's power has risen.</summary>
    public static void TryNotifyCombatIncreaseFromSnapshot(int combatPowerBefore)
    {
        GameManager.Instance.ActivePlayer?.AttributeSystem.ForceRecalculate();
        if (CombatPowerSnapshots.TryRoundActiveCombatPower(out int after) && combatPowerBefore < after)
            PopupCanvasManager.Instance.powerUpIndicator.Show(combatPowerBefore, after);
    }

    /// <summary>
    /// Tells the rise once the camp is seen again: before that the player looks at what has made his hero stronger.
    /// Several rises of a hero are told as one.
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
        subValueText.Object.IsOn = true;
        Count(0);
        _showing = Game
            .Tweens.Sequence(this)
            .Append(ribbonTransform.Object.ScaleTo(1, RibbonScaleDuration).With(Ease.Linear))
            .Append(panelTransform.Object.ScaleTo(1, PanelPopDuration).With(Ease.OutBack))
            .Append(
                Game.Tweens.Run(this, mergeDuration, Count)
                    .With(Ease.Linear)
                    .OnCompleted(() => (subValueText.Object.IsOn, _isRead) = (false, true))
            )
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
        }
    }

    /// <summary>
    /// Finds another place when a screen comes or goes. On a screen without room the news would lie on words, so it is
    /// told again in the camp unless the player has read it.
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
            // Another hero's power says nothing about a rise.
            if (_untold.TryGetValue(GameManager.Instance.currentPlayerType, out int before))
                TryNotifyCombatIncreaseFromSnapshot(before);
        }
        finally
        {
            _untold.Clear();
        }
    }

    /// <summary>
    /// Lays the news over the number of the power, where a screen shows it, or where a screen has room.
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
        if (seen?.Object.Get<Box>() is not { } number)
            return;
        _over = seen.Object;
        Object.LocalScale = new(number.AreaOnCanvas.Size.X / number.Size.X);
        panelTransform.LayoutNow();
        own.Shift = number.AreaOnCanvas.Middle - panelTransform.AreaOnCanvas.Middle;
    }
}
