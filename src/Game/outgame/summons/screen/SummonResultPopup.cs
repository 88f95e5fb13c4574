using System.Numerics;
using Engine;

/// <summary>
/// Shows what a draw has brought. The player has got it by then, so he can skip the show. At its end he can leave, or
/// pay for another draw of the same size.
/// </summary>
public abstract class SummonResultPopup : PopupUI
{
    const float RiseSeconds = 0.25f,
        RiseWay = 280;

    public required Button retryButton,
        skipButton,
        screenClickButton;
    public required Box skipButtonRoot;
    public required Text retryLabelText;

    bool _isDrawing;

    /// <summary>What another draw costs, in crystal stones.</summary>
    public int singlePullCost => SummonCalls.PriceOf(1).Amount;

    /// <inheritdoc cref="singlePullCost"/>
    public int tenPullCost => SummonCalls.PriceOf(10).Amount;

    /// <summary>Whether everything was seen, and the screen can be closed.</summary>
    public bool AreButtonsReady { get; private set; }

    protected abstract bool IsSingle { get; }
    protected abstract bool CanDrawAgain { get; }

    /// <summary>The part with the buttons, which rises from the lower edge.</summary>
    protected abstract Box Buttons { get; }
    protected abstract Button LeaveButton { get; }
    protected abstract Text Price { get; }

    int Count => IsSingle ? 1 : 10;
    Price Cost => SummonCalls.PriceOf(Count);

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        ButtonHitAreaUtility.EnsureFullRectHitArea(retryButton);
        ButtonHitAreaUtility.EnsureFullRectHitArea(LeaveButton);
    }

    /// <summary>Does nothing during a draw, since the player must see what he pays for.</summary>
    public override void Close()
    {
        if (!_isDrawing)
            base.Close();
    }

    /// <summary>First skips to the end, so that nobody leaves by mistake before he has seen what came.</summary>
    public override void GoBack()
    {
        if (AreButtonsReady)
            Close();
        else
            Skip();
    }

    /// <summary>Shows the end at once. Only what isn't there yet can be skipped.</summary>
    protected abstract void Skip();

    /// <inheritdoc cref="SummonOffer.IsUnheard"/>
    protected abstract bool IsUnheard(int count);

    /// <returns>A call that shows what was drawn.</returns>
    protected abstract Task<Action> Draw(int count);

    /// <summary>
    /// Called when the player has too few stones for another draw, before he is asked whether he buys the rest.
    /// </summary>
    protected virtual void LeaveToBuy() { }

    protected override void Created()
    {
        base.Created();
        skipButton.Authored += Skip;
        retryButton.Authored += () => DrawAgain().Watch("drawing again");
    }

    protected override void Enabled()
    {
        base.Enabled();
        ItemManager.Instance.OnItemCountChanged += ShowPrice;
    }

    protected override void Disabled()
    {
        base.Disabled();
        ItemManager.Instance.OnItemCountChanged -= ShowPrice;
        SetReady(false);
        _isDrawing = false;
    }

    protected void ShowPrice()
    {
        retryLabelText.Show(IsSingle ? "UI_Summon1_Name" : "UI_Summon10_Name");
        Price.Show("summon.price", Cost.IsPayable ? Cost.Amount : $"<style=dear>{Cost.Amount}</style>");
    }

    protected void SetReady(bool isReady)
    {
        AreButtonsReady = isReady;
        if (isReady)
            skipButtonRoot.Object.IsOn = screenClickButton.Object.IsOn = false;
        Buttons.Object.IsOn = isReady;
        retryButton.Object.IsOn = CanDrawAgain;
        LockButtons(!isReady);
        if (!isReady)
            return;
        // Otherwise the frame for keys would return to the button that paid for this draw.
        KeyCursor.Instance.Offer(LeaveButton);
        Game.Tweens.Kill(Buttons);
        Game.Tweens.Run(Buttons, RiseSeconds, part => Buttons.Shift = new Vector2(0, -RiseWay * (1 - part)))
            .With(Ease.OutBack)
            .InRealTime();
    }

    void ShowPrice(ItemIDType item, int count)
    {
        if (item == ItemIDType.CrystalStone)
            ShowPrice();
    }

    void LockButtons(bool areLocked)
    {
        retryButton.isPressable = !areLocked;
        LeaveButton.isPressable = !areLocked;
    }

    async Task DrawAgain()
    {
        // Nothing was drawn yet if the popup was opened bare, as by a gallery.
        if (!AreButtonsReady)
            return;
        LockButtons(true);
        _isDrawing = true;
        Action show;
        try
        {
            if (!await Cost.CanBePaid(leave: StopToBuy, isUnheard: IsUnheard(Count)))
                return;
            show = await Draw(Count);
        }
        finally
        {
            _isDrawing = false;
            if (AreButtonsReady)
                LockButtons(false);
        }
        // The popup may have gone with its scene meanwhile.
        if (IsAlive)
            show();
    }

    void StopToBuy()
    {
        _isDrawing = false;
        LeaveToBuy();
    }
}
