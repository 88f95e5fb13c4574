using Engine;
using OutGame.Auth;

/// <summary>
/// The heroes that the player has chosen for a raid, in the order in which they fight. The choice is kept on the
/// device, for each account and season.
/// </summary>
public sealed class RaidParty
{
    public const int Places = RaidRules.PartySize;

    const string PartyLoadoutPrefsPrefix = "border_blockade.party_loadout.v1";

    readonly BorderBlockadeService.PartyMember?[] _places = new BorderBlockadeService.PartyMember?[Places];

    /// <summary>The key of the party that was loaded last.</summary>
    string _loaded = "";

    public BorderBlockadeService.PartyMember? this[int place] => _places[place];

    public List<BorderBlockadeService.PartyMember> Members => [.. _places.OfType<BorderBlockadeService.PartyMember>()];

    public void EnsureLoaded(BorderBlockadeSeasonStatus season)
    {
        string key = KeyOf(season);
        if (key.Length == 0 || key == _loaded)
            return;
        Array.Clear(_places);
        _loaded = key;
        List<LocalPartySlot?> slots = StoredJson.Read<LocalPartyLoadout>(key)?.slots ?? [];
        for (int i = 0; i < Math.Min(Places, slots.Count); i++)
            if (
                slots[i] is { occupied: true } slot
                && HeroRecords.IsHero((PlayerType)slot.playerType)
                && FindPlace((PlayerType)slot.playerType) < 0
            )
                _places[i] = new()
                {
                    playerType = (PlayerType)slot.playerType,
                    skinIndex = Math.Max(0, slot.skinIndex),
                };
    }

    /// <summary>Puts a hero into a place. If he already has another one, the two heroes change places.</summary>
    public void Put(int place, BorderBlockadeService.PartyMember member, BorderBlockadeSeasonStatus season)
    {
        int before = FindPlace(member.playerType);
        if (before >= 0)
            _places[before] = _places[place];
        _places[place] = member;
        string key = KeyOf(season);
        if (key.Length == 0)
            return;
        var kept = new LocalPartyLoadout
        {
            slots =
            [
                .. _places.Select(static one =>
                    one is null
                        ? new LocalPartySlot()
                        : new()
                        {
                            occupied = true,
                            playerType = (int)one.playerType,
                            skinIndex = one.skinIndex,
                        }
                ),
            ],
        };
        if (!StoredJson.Write(key, kept))
            Log.Warning("[BorderBlockade] the party isn't kept, since the disk refuses it");
    }

    int FindPlace(PlayerType hero) => Array.FindIndex(_places, member => member?.playerType == hero);

    /// <summary>The key under which the party is kept; empty while nobody has signed in.</summary>
    static string KeyOf(BorderBlockadeSeasonStatus season)
    {
        string id = season.eventId.Length > 0 ? season.eventId : season.clientConfigId;
        string uid = AuthRuntimeContext.Uid;
        return id.Length == 0 || uid.Length == 0 ? "" : $"{PartyLoadoutPrefsPrefix}.{uid}.{id}";
    }

    public sealed class LocalPartyLoadout
    {
        public List<LocalPartySlot?> slots = [];
    }

    public sealed class LocalPartySlot
    {
        public bool occupied;
        public int playerType;
        public int skinIndex;
    }
}
