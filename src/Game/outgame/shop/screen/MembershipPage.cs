using Engine;
using OutGame.IAP;

/// <summary>The gift of the day, and all memberships. Those that the player doesn't have come first.</summary>
public sealed class MembershipPage : Component
{
    readonly List<MembershipCard> _cards = [];

    /// <summary>In the order in which they stand for a player without any membership.</summary>
    public IReadOnlyList<MembershipCard> Cards => _cards;

    StoreChanges Changes => field ??= new(Show);

    static MembershipTimes Members => ShopManager.Instance.Members;

    protected override void Created() => Object.GetAllInChildren(_cards, alsoInactive: true);

    protected override void Enabled()
    {
        Changes.Listen();
        Members.Changed += Show;
        Show();
    }

    protected override void Disabled()
    {
        Changes.Leave();
        Members.Changed -= Show;
    }

    /// <summary>A membership that has ended can be bought again.</summary>
    protected override void Update()
    {
        bool hasEnded = false;
        foreach (MembershipCard card in _cards)
            hasEnded |= card.Look();
        if (hasEnded)
            Show();
    }

    void Show()
    {
        foreach (MembershipCard card in _cards)
            card.Show();
        int place = 0;
        foreach (MembershipCard card in _cards.OrderBy(static card => card.IsOwned))
            card.Object.Place = place++;
    }
}
