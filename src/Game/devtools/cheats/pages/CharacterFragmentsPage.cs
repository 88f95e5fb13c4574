/*
 * Draws two parts from one list of heroes, which Load fills. The upper part can be folded and
 * changes heroes on this device through LocalHeroes. The lower one has a row of amounts for each
 * hero, and one for the universal fragment, and hands what is pressed to CheatGifts.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// Gives pieces of heroes, with which they are won and raised. It can also win or raise all of them at once, but only
/// on this device.
/// </summary>
public sealed class CharacterFragmentsPage : CheatPage
{
    const int LocalPieces = 50,
        HeroesInARow = 3;

    static readonly IReadOnlyList<int> _steps = [50, 500];

    readonly List<(PlayerType Type, string Name, ItemIDType Fragment)> _heroes = [];
    bool _isLocalOpen;

    public override CheatCategory Category => CheatCategory.CharacterFragments;

    public override void Load()
    {
        // Load may run again, and without this each hero would then stand in the list twice.
        _heroes.Clear();
        // A hero without a fragment of his own is left out, and so appears in neither part.
        foreach (PlayerType type in DataManager.Instance.PlayerDB.players.Select(static hero => hero.playerType))
            if (HeroRecords.FragmentOf(type) is { } fragment)
                _heroes.Add((type, NameOf(type), fragment));
    }

    public override void Write(CheatPanel panel)
    {
        WriteLocal(panel);
        panel.Group("cheat.heroes.pieces");
        panel.Note("cheat.heroes.about");
        // This also skips the universal fragment below, so an empty list leaves only the local
        // part usable.
        if (_heroes.Count == 0)
        {
            panel.Note("cheat.heroes.none");
            return;
        }
        // The amount is handed on in each writing without a check here, because
        // CheatGrantPermanent ignores anything below 1. A press on 500 gives 500 pieces of this
        // hero. For LocalHeroes.NeverFromServer the same call stays on this device.
        foreach ((_, string name, ItemIDType fragment) in _heroes)
            CheatGifts.CheatGrantPermanent(fragment, panel.Grants("cheat.name", _steps, name));
        panel.Group("cheat.heroes.for_all");
        CheatGifts.CheatGrantPermanent(
            ItemIDType.UniversalFragment,
            panel.Grants("cheat.name", _steps, ExchangeGoods.NameOf(ItemIDType.UniversalFragment))
        );
    }

    void WriteLocal(CheatPanel panel)
    {
        // The label still shows the old state in this writing, while the check below already
        // follows the new one.
        if (panel.Button(_isLocalOpen ? "cheat.heroes.local.close" : "cheat.heroes.local.open"))
            _isLocalOpen = !_isLocalOpen;
        if (!_isLocalOpen)
            return;
        panel.Title("cheat.heroes.local");
        panel.Note("cheat.heroes.local.about");
        panel.Across(2);
        if (panel.Button("cheat.heroes.win_all"))
            LocalHeroes.CheatUnlockAllCharactersLocal();
        if (panel.Button("cheat.heroes.raise_all"))
            LocalHeroes.CheatMaxBreakthroughAllCharactersLocal();
        panel.Title("cheat.heroes.local.pieces", LocalPieces);
        panel.Across(HeroesInARow);
        foreach ((PlayerType type, string name, _) in _heroes)
            // The usual row of this hero, further below, does the same.
            if (type != LocalHeroes.NeverFromServer && panel.Button("cheat.name", name))
                LocalHeroes.CheatGrantCharacterFragmentLocal(type, LocalPieces);
    }

    static string NameOf(PlayerType type) =>
        // Each hero of the catalog has an entry.
        Game.Of<Texts>().Get(DataManager.Instance.PlayerDB.characterStringDatabase.GetEntry(type)!.displayName);
}
