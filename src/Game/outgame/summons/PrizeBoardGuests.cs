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
        if (ShopManager.InstanceOrNone is { Banners.IsFetched: true } shop)
            Show(shop.Banners.All);
    }

    static CampGuest Of(DimensionBannerData board, IReadOnlyList<DimensionBannerData> all)
    {
        PlayerData? hero = Enum.TryParse(board.CharacterType, ignoreCase: true, out PlayerType type)
            ? DataManager.InstanceOrNone?.PlayerDB?.GetPlayerByType(type)
            : null;
        string title = DataManager.InstanceOrNone?.PlayerDB?.characterStringDatabase.GetEntry(type)?.displayName
            ?? "camp.summon";
        return new(
            CampGuest.Kind.Summon,
            Game.Of<Texts>().Get(title),
            hero?.GetSkinIcon(0) ?? Game.Of<Content>().Get<Picture>("icons/summon"),
            board.EndUtc * 1000,
            () =>
            {
                if (SaveLoadDataManager.InstanceOrNone?.AcknowledgePickupBanner(board) == true)
                    Show(all);
                PopupCanvasManager.InstanceOrNone?.OpenDimensionSummonPopup(board);
            }
        )
        {
            IsNew = SaveLoadDataManager.InstanceOrNone?.IsPickupBannerNew(board) == true,
            HasNews = CanDraw(board),
        };
    }

    static bool CanDraw(DimensionBannerData board) =>
        ShopManager.InstanceOrNone is { Banners: { IsProgressFetched: true } boards }
        && ItemManager.CountOwned(board.Currency) >= board.GetCostForRound(boards.DrawnFrom(board.Id).Count);
}
