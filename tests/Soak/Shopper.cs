using Engine;

/// <summary>Spends his karma at Hazel's counter, on whatever lies there, and goes.</summary>
sealed class Shopper(GameDriver driver, Random chance)
{
    /// <summary>One step of it; true once he may go on.</summary>
    public bool Step()
    {
        if (driver.Find<GameManager>() is not { CurrentRoom.roomData.roomType: RoomType.KarmaShop } || driver.Find<KarmaShopPortal>() is { IsOpen: true }) return true;
        if (UIManager.Instance?.CurrentOpenPopup is not KarmaShopPopup { canvasGroup.isLocked: false } popup)
        {
            if (UIManager.Instance?.CurrentOpenPopup is null) driver.Find<Npc_Hazel>().Interact(driver.Find<Player>());
            return false;
        }
        KarmaUIController shop = popup.Object.Get<KarmaUIController>()!; // Part of its template.
        // Most goods are bought, and somebody who can't pay leaves.
        if (chance.Next(12) == 0) driver.Click(shop.selectCancelButton.IsActive ? shop.selectCancelButton : shop.reincarnateButton);
        else driver.Click(shop.slots[chance.Next(shop.slots.Length)]);
        return false;
    }
}
