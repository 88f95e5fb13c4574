using Engine;

/// <summary>
/// A prize on the board. Once it is drawn, only its cushion with a tick is left. A tap tells what the prize is.
/// </summary>
public sealed class DimensionSummonSlotUI : Component
{
    const float FadeSeconds = 0.12f,
        GrowsTo = 1.15f,
        GrowSeconds = 0.4f;

    public required Text amountText;
    public required Box thing,
        drawnCover;
    public required Group highlight;

    /// <summary>On the cover of a prize that the player has drawn. The slot in the middle has no other cover.</summary>
    public Box? tick;

    /// <summary>The pictures for each grade of a prize. The slot in the middle has none.</summary>
    public Picture? bgCommon,
        bgUnCommon,
        bgRare,
        bgEpic,
        bgLegend;
    public Image? bgImage,
        iconImage;

    /// <summary>Only the slot in the middle shows a hero.</summary>
    public FigureImage? mainCharacterImage;

    /// <summary>The key of a text around the amount. Left out, only the number is shown.</summary>
    public string? amountKey;

    Item? _subPopupItem;

    /// <summary>The item of a prize; null when no catalog knows it.</summary>
    public static Item? ResolvePoolItem(string itemId) =>
        AccountItems.ItemOf(itemId) is { } id ? DataManager.Instance.ItemDB.GetItemByID((int)id) : null;

    /// <param name="hero">Null for one that this release doesn't know.</param>
    public void Setup(DimensionPoolItem prize, Picture? hero, bool isDrawn)
    {
        _subPopupItem = ResolvePoolItem(prize.ItemId);
        Object.Need<Button>().isPressable = _subPopupItem is not null;
        if (amountKey is null)
            amountText.Value = AnimatedCurrencyDisplay.FormatNumber(prize.Amount);
        else
            amountText.Show(amountKey, AnimatedCurrencyDisplay.FormatNumber(prize.Amount));
        SetDrawnCover(isDrawn);
        if (mainCharacterImage is not null)
        {
            mainCharacterImage.picture = hero;
            mainCharacterImage.Object.IsOn = hero is not null;
        }
        if (iconImage is not null)
        {
            iconImage.picture = _subPopupItem?.itemIcon;
            iconImage.Object.IsOn = iconImage.picture is not null;
        }
        if (bgImage is not null)
            bgImage.picture = prize.Grade switch
            {
                "UnCommon" => bgUnCommon,
                "Rare" => bgRare,
                "Epic" => bgEpic,
                "Legend" => bgLegend,
                _ => bgCommon,
            };
    }

    /// <summary>The board is over. A prize that was never drawn goes without a tick, or it would look won.</summary>
    public void ClearAway(bool isDrawn)
    {
        SetDrawnCover(true);
        tick?.Object.IsOn = isDrawn;
    }

    public void SetDrawnCover(bool active)
    {
        drawnCover.Object.IsOn = active;
        tick?.Object.IsOn = true;
        // The hero stays until the next board lies there.
        if (mainCharacterImage is null)
            thing.Object.IsOn = !active;
    }

    /// <summary>The light goes out slowly, so that its way is seen.</summary>
    public void SetHighlight(bool active)
    {
        Game.Tweens.Kill(highlight);
        if (active)
        {
            highlight.Object.IsOn = true;
            highlight.alpha = 1;
        }
        else if (highlight.Object.IsOn)
            Game.Tweens.Run(highlight, FadeSeconds, part => highlight.alpha = 1 - part)
                .InRealTime()
                .OnCompleted(() => highlight.Object.IsOn = false);
    }

    /// <summary>Lets the hero cheer, since his prize is won.</summary>
    public void Cheer()
    {
        mainCharacterImage?.Play("cheer");
        Object.ScaleTo(GrowsTo, GrowSeconds).With(Ease.OutBack).InRealTime();
    }

    /// <summary>Brings the hero back to rest for the next board.</summary>
    public void Rest()
    {
        mainCharacterImage?.Play("idle");
        Game.Tweens.Kill(Object);
        Object.LocalScale = new(1);
    }

    protected override void Created() =>
        Object.Need<Button>().Authored += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(_subPopupItem, Object.Get<Box>());

    protected override void Disabled()
    {
        Game.Tweens.Kill(highlight);
        highlight.Object.IsOn = false;
        Rest();
    }
}
