/// <summary>Spends the karma at Hazel's counter and goes on.</summary>
sealed class Shopper(GameDriver driver, Random chance)
{
    const float ThinkingSeconds = 0.5f;

    double _next;

    /// <summary>Whether he buys only what makes him stronger in the next run.</summary>
    public bool IsSensible { get; init; }

    /// <summary>Does the next thing at the counter.</summary>
    /// <returns>True once he is done there.</returns>
    public bool Step()
    {
        // A stone of resonance that he has bought opens the board. He closes it without using the stone.
        if (UIManager.Instance.CurrentOpenPopup is BlessBingoPopup { IsOpen: true })
            driver.Find<PopupCanvasManager>().blessBingoPopupController.Close();
        if (
            driver.Find<GameManager>() is not { CurrentRoom.roomData.roomType: RoomType.KarmaShop }
            || driver.Find<KarmaShopPortal>() is { IsOpen: true }
        )
            return true;
        if (UIManager.Instance.CurrentOpenPopup is not KarmaShopPopup { canvasGroup.isLocked: false } popup)
        {
            if (UIManager.Instance.CurrentOpenPopup is null)
                driver.Find<Npc_Hazel>().Interact(driver.Find<Player>());
            return false;
        }
        if (!driver.Game.Clock.IsRealOver(_next))
            return false;
        _next = driver.Game.Clock.RealTime + ThinkingSeconds;
        Press(popup.Object.Get<KarmaUIController>());
        return false;
    }

    void Press(KarmaUIController shop)
    {
        // He has chosen something: mostly he buys it.
        if (shop.purchaseButton.IsActive)
            driver.Click(
                shop.purchaseButton.isPressable && (IsSensible || chance.Next(4) > 0)
                    ? shop.purchaseButton
                    : shop.selectCancelButton
            );
        else if (IsSensible && !KarmaCounter.IsGift)
            driver.Click(Strengthening(shop)?.buyButton ?? shop.reincarnateButton);
        else if (chance.Next(16) == 0 || driver.Find<KarmaManager>().CurrentKarmaPoints < 1)
            driver.Click(shop.reincarnateButton);
        else
            driver.Click(shop.slots[chance.Next(shop.slots.Length)]);
    }

    /// <summary>The first offer that makes him stronger; null when he can't pay for any.</summary>
    KarmaUIController.OfferSlot? Strengthening(KarmaUIController shop) =>
        Array.Find(shop.slots, slot =>
            slot is { Object.IsOn: true, buyButton.isPressable: true }
            && slot.tag.picture == slot.tagPicture
            && driver.Find<KarmaManager>().shopCatalog.statUpgrades.Exists(sold => sold.icon == slot.icon.picture)
        );
}
