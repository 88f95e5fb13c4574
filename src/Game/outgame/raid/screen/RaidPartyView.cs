using Engine;

/// <summary>The three places on the wall. A tap on one lets the player choose its hero.</summary>
public sealed class RaidPartyView : Component
{
    public required RaidPartySlot[] heroSlots;

    public RaidParty Party => Game.Own<RaidParty>();

    /// <summary>The party has changed.</summary>
    public event Action? Changed;

    public void Show(BorderBlockadeSeasonStatus season)
    {
        Party.EnsureLoaded(season);
        for (int i = 0; i < heroSlots.Length; i++)
            heroSlots[i].Show(Party[i]);
    }

    /// <summary>
    /// Lets the first hero leap over the wall, towards the sea. There is none if another season has begun meanwhile.
    /// </summary>
    public void Leap() => Array.Find(heroSlots, static slot => slot.hero.Object.IsOn)?.Leap();

    public void Rest()
    {
        foreach (RaidPartySlot slot in heroSlots)
            slot.Rest();
    }

    protected override void Created()
    {
        for (int i = 0; i < heroSlots.Length; i++)
        {
            int place = i;
            heroSlots[i].button.Clicked += () => Choose(place);
        }
    }

    void Choose(int place)
    {
        BorderBlockadeService.PartyMember? there = Party[place];
        PlayerType asked = there?.playerType ?? GameManager.Instance.currentPlayerType;
        int look = there?.skinIndex ?? SaveLoadDataManager.Instance.GetLocalSelectedSkinIndex(asked);
        Popups
            .Get<CharacterSelectPopupUI>()
            .OpenForBorderBlockade(asked, look, (hero, skin) => Put(place, hero, skin), null);
    }

    void Put(int place, PlayerType hero, int skin)
    {
        // The season may have ended while the player chose.
        if (BorderBlockadeService.Instance.CurrentSeason is not { } season)
            return;
        Party.Put(place, new() { playerType = hero, skinIndex = skin }, season);
        Changed?.Invoke();
    }
}
