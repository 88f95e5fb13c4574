using Engine;
using OutGame.Backend;

/// <summary>
/// In the camp of the real game: finds fragments as on a floor, which the server accepts, or gathers a whole party,
/// which it wouldn't accept and for which it is cut off.
/// </summary>
public sealed class HeroesTryout : Tryout
{
    const int Found = 20,
        Tickets = 12;

    static readonly IReadOnlyList<(PlayerType Hero, int Level)> _party =
    [
        (PlayerType.Kaen, 1),
        (PlayerType.Warrior, 2),
        (PlayerType.Mage, 1),
        (PlayerType.Archer, 4),
        (PlayerType.Dwarf, 0),
    ];
    static readonly IReadOnlyList<(PlayerType Hero, int Count)> _pieces =
    [
        (PlayerType.Warrior, 55),
        (PlayerType.Archer, 35),
        (PlayerType.Karon, 12),
        (PlayerType.Tsubaki, 50),
        (PlayerType.Silvia, 32),
        (PlayerType.Shinobi, 8),
        (PlayerType.E100, 4),
        (PlayerType.Dudi, 7),
    ];

    bool _hasPaid;

    protected override void Created()
    {
        On("fragments of Luen", Key.F, () => Find().Watch("finding fragments"));
        On("party", Key.G, Gather);
        On("heroes", Key.O, static () => PopupCanvasManager.Instance.OpenCharacterSelectPopup());
        On("about", Key.I, static () => PopupCanvasManager.Instance.OpenCharacterInfoPopup(PlayerType.Karon));
    }

    /// <summary>
    /// The server accepts only fragments that were found in a run, so one is paid for first. It also accepts no more
    /// than one floor every three seconds.
    /// </summary>
    async Task Find()
    {
        if (!_hasPaid)
            await Pay();
        if (_hasPaid)
            await PersistentItemManager.Instance.Bag.Change(ItemIDType.FragmentLuen, Found, "found", key: null);
    }

    async Task Pay()
    {
        ServerAnswer<WalletSatietyResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.SpendSatietyAsync(
                new()
                {
                    amount = RunEntry.Price,
                    clientRunId = PurseCalls.NewKey,
                    idempotencyKey = PurseCalls.NewKey,
                },
                CancellationToken.None
            )
        );
        _hasPaid = answer.Granted is not null;
    }

    static void Gather()
    {
        Game.Of<ServerConnection>().Line.IsCut = true;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        var fragments = new BackendCompatibilityDtos.CharacterFragmentSnapshotDto();
        foreach ((PlayerType hero, int count) in _pieces)
            HeroSnapshot
                .Fragments.First(one => one.Item == HeroRecords.FragmentOf(hero))
                .Field.SetValue(fragments, count);
        save.ApplyCharacterAuthoritySnapshot(
            fragments,
            [
                .. _party.Select(static one => new BackendCompatibilityDtos.CharacterProgressDto
                {
                    type = (int)one.Hero,
                    isUnlocked = true,
                    breakthroughLevel = one.Level,
                }),
            ],
            save: false,
            Tickets
        );
        save.Supports.Choose(PlayerType.Archer, slot: 0, PlayerType.Mage, isSaved: false);
    }
}
