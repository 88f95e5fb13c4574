using Engine;
using OutGame.Backend;

/// <summary>
/// The camp's doors to the boards of prizes, each with its hero. A board that the player hasn't opened yet is marked as
/// new, and a red dot means that he can pay for the next prize. The dots are those of the doors: this has none of its
/// own, and is a <see cref="CampDot"/> only to look again whenever those do.
/// </summary>
public sealed class PrizeBoardGuests() : CampDot(CampPinTarget.Pickup)
{
    static PrizeBoards Boards => ShopManager.Instance.Boards;

    public static void Show(IReadOnlyList<DimensionBannerData> boards) =>
        Game.Own<CampGuestList>()
            .Set(
                CampGuest.Kind.Summon,
                [.. boards.Where(static board => board.IsOpen).Select(board => Of(board, boards))]
            );

    public override void Look()
    {
        // Before the server has told of them, nothing is known, not even that there are none.
        if (Boards.IsFetched)
            Show(Boards.All);
    }

    protected override void Enabled()
    {
        ItemManager.Instance.OnItemCountChanged += Look;
        Boards.ProgressChanged += Look;
        Game.Of<Texts>().Changed += Look;
        base.Enabled();
    }

    protected override void Disabled()
    {
        ItemManager.Instance.OnItemCountChanged -= Look;
        Boards.ProgressChanged -= Look;
        Game.Of<Texts>().Changed -= Look;
    }

    void Look(ItemIDType thing, int count)
    {
        if (Boards.All.Any(board => board.Currency == thing))
            Look();
    }

    static CampGuest Of(DimensionBannerData board, IReadOnlyList<DimensionBannerData> all)
    {
        string title = "camp.summon";
        Picture? face = null;
        if (board.Hero is { } hero)
        {
            PlayerDatabase heroes = DataManager.Instance.PlayerDB;
            title = heroes.characterStringDatabase.GetEntry(hero)?.displayName ?? title;
            face = heroes.GetPlayerByType(hero)?.GetSkinIcon(0);
        }
        return new(
            CampGuest.Kind.Summon,
            Game.Of<Texts>().Get(title),
            face ?? Game.Of<Content>().Get<Picture>("icons/summon"),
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
        Boards.IsProgressFetched
        && ItemManager.Instance.GetItemCount(board.Currency) >= board.GetCostForRound(Boards.DrawnFrom(board.Id).Count);
}
