using Engine;

/// <summary>
/// The doors to the boards of prizes in the camp, each with its hero. One that nobody has opened yet says so; the dot
/// means that the next prize can be paid.
/// </summary>
static class PrizeBoardGuests
{
    public static void Show(IReadOnlyList<DimensionBannerData> boards) =>
        Game.Own<CampGuestList>()
            .Set(
                CampGuest.Kind.Summon,
                [
                    .. boards
                        .Where(static board => board.Enabled && !board.IsExpired())
                        .Select(board => Of(board, boards)),
                ]
            );

    /// <summary>After what the player owns or has drawn has changed.</summary>
    public static void Refresh()
    {
        ShopManager shop = ShopManager.Instance;
        if (shop.Banners.IsFetched)
            Show(shop.Banners.All);
    }

    static CampGuest Of(DimensionBannerData board, IReadOnlyList<DimensionBannerData> all)
    {
        PlayerData? hero = Enum.TryParse(board.CharacterType, ignoreCase: true, out PlayerType type)
            ? DataManager.Instance.PlayerDB?.GetPlayerByType(type)
            : null;
        string title = DataManager.Instance.PlayerDB?.characterStringDatabase.GetEntry(type)?.displayName
            ?? "camp.summon";
        return new(
            CampGuest.Kind.Summon,
            Game.Of<Texts>().Get(title),
            hero?.GetSkinIcon(0) ?? Game.Of<Content>().Get<Picture>("icons/summon"),
            board.EndUtc * 1000,
            () =>
            {
                if (SaveLoadDataManager.Instance.AcknowledgePickupBanner(board))
                    Show(all);
                PopupCanvasManager.Instance.OpenDimensionSummonPopup(board);
            }
        )
        {
            IsNew = SaveLoadDataManager.Instance.IsPickupBannerNew(board),
            HasNews = CanDraw(board),
        };
    }

    static bool CanDraw(DimensionBannerData board) =>
        ShopManager.Instance.Banners is { IsProgressFetched: true } boards
        && ItemManager.CountOwned(board.Currency) >= board.GetCostForRound(boards.DrawnFrom(board.Id).Count);
}
