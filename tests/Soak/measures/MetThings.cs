using Engine;

/// <summary>Counts what a player meets in his games, to find what he meets too often.</summary>
sealed class MetThings
{
    const int Seconds = Clock.StepsPerSecond,
        Minutes = 60 * Seconds;

    readonly SortedDictionary<string, Tally> _kinds = new(StringComparer.Ordinal);
    readonly Tally _music = new(),
        _visits = new();
    readonly HashSet<string> _offers = [];
    readonly HashSet<EnemyType> _foes = [];
    RoomController? _room;

    /// <summary>Looks at that game as long as it lasts.</summary>
    public void Watch(GameDriver driver) => driver.Game.StepBegins += Look;

    /// <summary>
    /// Prints for each kind how many different ones he has met, and the one that he has met most often. Then all
    /// follow in one line that programs can read.
    /// </summary>
    public void Tell()
    {
        _kinds["minutes of music"] = [];
        foreach ((string track, int steps) in _music)
            _kinds["minutes of music"].AddMany(track, steps / Minutes);
        foreach ((string kind, Tally met) in _kinds)
            if (met.MaxBy(static one => one.Value) is { Key: not null } most)
                Console.WriteLine($"{kind, -20} {met.Count, 4} different, most: {most.Key} {most.Value}");
        Trials.Tell(new { met = _kinds });
    }

    void Look()
    {
        if (GameManager.InstanceOrNone is not { } game || SaveLoadDataManager.InstanceOrNone is not { } save)
            return;
        if (SoundManager.InstanceOrNone?.BgmDirector is { IsInitialized: true, Track.CurrentClip.Name: var track })
            _music.Add(track);
        HearGreetings(save);
        if (game.CurrentState != GameManager.GameState.InRun)
            return;
        if (game.CurrentRoom is { } room)
            LookAround(room);
        foreach (KarmaOfferSnapshotData offer in save.ActiveRun.karmaOfferSnapshots)
            if (_offers.Add($"{save.ActiveRun.runId} {offer.offerKey}"))
                foreach (KarmaOfferCardSnapshotData card in offer.cards.Take(PriceShares.CardsOnAPage))
                    Count("price of a card", PriceShares.NameOf(card.negativeEffectId));
    }

    void HearGreetings(SaveLoadDataManager save)
    {
        foreach ((string person, MetPersonSave met) in save.Local.metPeople)
            if (met.visits > _visits.GetValueOrDefault(person))
            {
                _visits[person] = met.visits;
                Count($"greeting of {person}", met.heard[^1]);
            }
    }

    void LookAround(RoomController room)
    {
        if (room != _room)
        {
            _room = room;
            _foes.Clear();
            Count($"room: {room.Type}", room.roomData.PrefabName ?? room.Object.Name);
        }
        foreach (Enemy foe in room.SpawnedEnemies)
            if (_foes.Add(foe.enemyType))
                Count("rooms with a foe", $"{foe.enemyType}");
    }

    void Count(string kind, string name)
    {
        if (!_kinds.TryGetValue(kind, out Tally? met))
            _kinds[kind] = met = new();
        met.Add(name);
    }
}
