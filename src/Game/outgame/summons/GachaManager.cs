using Engine;
using OutGame.Backend;

/// <summary>
/// All that is drawn by chance. The server draws, counts and takes the price; the game brings its answer into wallet,
/// bag and save. Each kind of summon has a class of its own, and <see cref="SummonCalls"/> makes sure that a lost
/// answer is repeated without being paid for again.
/// </summary>
public sealed partial class GachaManager : Singleton<GachaManager>
{
    const string All = "All";

    readonly EquipmentDraws _equipment;
    readonly EquipmentBoxOpening _boxes;
    readonly HeroDraws _heroes;
    readonly PrizeDraws _prizes;

    public GachaManager()
    {
        var calls = new SummonCalls(this);
        _equipment = new(calls, ToSure, ToChoice);
        FreeBox = new(calls);
        _boxes = new(calls);
        _heroes = new(calls);
        _prizes = new(calls);
    }

    internal FreeBoxOpening FreeBox { get; }

    /// <summary>The draws towards a piece of rank S.</summary>
    internal DrawCount ToSure { get; } =
        new(
            static own => (own.equipmentGachaPityCount, own.equipmentGachaPityTarget),
            static (count, target) => Belongings.SetSureSummon(count, target, isSaved: true)
        );

    /// <summary>The draws towards a piece of the week, which the player chooses.</summary>
    internal DrawCount ToChoice { get; } =
        new(
            static own => (own.equipmentPickupEventCount, own.equipmentPickupEventTarget),
            static (count, target) => Belongings.SetPickupEvent(count, target, isSaved: true)
        );

    static Belongings Belongings => SaveLoadDataManager.Instance.Belongings;

    // Equipment for crystal stones. Null when nothing was drawn, and the player has read that by then.

    public Task<List<EquipmentItem>?> RequestAllGacha(int count) => _equipment.Draw(count, All);

    /// <summary>After many draws the player takes a piece of the week.</summary>
    public Task<ClaimEquipmentPickupEventResultDto> ClaimEquipmentPickupEventAsync(int itemId) =>
        _equipment.Choose(itemId);

    // The box that costs nothing.

    /// <summary>
    /// Gives the contents of the box: null when it stays shut, or the answer takes too long. Then they are shown as
    /// soon as it comes.
    /// </summary>
    /// <param name="isTutorial">Changes nothing: a lesson opens the same box.</param>
    public Task<List<RewardPopup.RewardItemData>?> RequestFreeGachaRewards(bool isTutorial, bool viaAd) =>
        FreeBox.OpenOrTell(viaAd);

    public Task<List<EquipmentItem>?> RequestFreeGachaTutorial() => FreeBox.OpenForEquipment();

    public Task<FreeGachaStatusDto?> GetFreeGachaStatusAsync() => DailyFreeBoxes.ReadStatus(isForced: false);

    // Boxes and tickets in the account's bag. A caller who opens the same twice at once gets the same answer.

    public Task<List<EquipmentItem>?> OpenUnknownEquipmentAsync(ItemIDType unknownItemType, int count) =>
        _boxes.OpenBoxes(unknownItemType, count);

    public Task<List<RewardPopup.RewardItemData>?> OpenEquipmentTicketAsync(ItemIDType ticketItemType, int count) =>
        _boxes.UseTickets(ticketItemType, count);

    // Heroes.

    public Task<List<GachaResult>?> RequestFragmentGacha(int count) => _heroes.Draw(count);

    /// <summary>Draws the fragments of the lesson, once for each account.</summary>
    public Task<List<GachaResult>?> RequestHeroPickUpTutorialFragmentRewardAsync() => _heroes.TakeLesson();
}
