/// <summary>The figures of whole runs: by floor, hero and room, and what has come up on the way.</summary>
sealed class WholeRunsFigures
{
    /// <summary>
    /// Floors count from zero in the key, and Tell adds one when it reports them.
    /// </summary>
    readonly SortedDictionary<(string Stage, int Floor), RoomFigures> _floors = [];
    readonly SortedDictionary<string, RoomFigures> _heroes = new(StringComparer.Ordinal),
        _rooms = new(StringComparer.Ordinal);

    public SeenOffers Offers { get; } = new();

    /// <summary>How often each boss was met.</summary>
    public Tally Bosses { get; } = new();

    /// <summary>How often each kind of thing was done, such as closing the game.</summary>
    public Tally Done { get; } = new();

    /// <summary>How much memory was in use after each run.</summary>
    public List<double> Megabytes { get; } = [];

    /// <summary>
    /// Returns the stored figures themselves, so whatever the caller adds to them shows up in Tell.
    /// </summary>
    public RoomFigures OfFloor(string stage, int floor) => Known(_floors, (stage, floor));

    public RoomFigures OfHero(PlayerType hero) => Known(_heroes, $"{hero}");

    /// <summary>
    /// The name must be the room's PrefabNameForSave, because Tell compares these keys with those
    /// names to list the rooms never seen.
    /// </summary>
    public RoomFigures OfRoom(string name) => Known(_rooms, name);

    /// <summary>
    /// Reports the floors twice from the same entries: "floors" sums each floor over all stages,
    /// "stages" keeps them apart. With entries for ("a", 0) and ("b", 0), "floors" has one entry 1
    /// holding the sum of both, while "stages" has an entry 1 under "a" and another under "b".
    /// </summary>
    public void Tell(int runs, int seed, int wrong, Spread steps)
    {
        // The whole content of the game is needed to name what never came up, since the figures
        // hold only what did.
        Content content = GameDriver.SharedContent;
        Trials.Tell(
            new
            {
                runs,
                seed,
                done = Done,
                wrong,
                floors = _floors
                    .GroupBy(one => one.Key.Floor)
                    .ToDictionary(group => group.Key + 1, group => RoomFigures.Sum(group.Select(one => one.Value))),
                stages = _floors
                    .GroupBy(one => one.Key.Stage)
                    .ToDictionary(
                        group => group.Key,
                        group => group.ToDictionary(one => one.Key.Floor + 1, one => one.Value)
                    ),
                heroes = _heroes,
                rooms = _rooms,
                roomsNeverSeen = content
                    .All<RoomDatabase>()
                    .SelectMany(one => one.allRooms)
                    .Select(one => one.PrefabNameForSave)
                    .Where(name => !_rooms.ContainsKey(name))
                    .Distinct(),
                blessings = Offers.Blessings,
                blessingsNeverSeen = Offers.MissingBlessings(content),
                gains = Offers.Gains,
                curses = Offers.Curses,
                bosses = Bosses,
                gainsNeverSeen = Offers.MissingGains(content),
                cursesNeverSeen = Offers.MissingCurses(content),
                stepMilliseconds = new
                {
                    median = steps.At(0.5),
                    of99In100 = steps.At(0.99),
                    most = steps.Most,
                    over16 = steps.Over(ReopenedGame.SlowMilliseconds),
                },
                megabytes = Megabytes,
            }
        );
    }

    /// <summary>
    /// Asking is enough to make an entry: an unknown key gets empty figures, which are stored and
    /// returned. A room that is merely looked up therefore no longer counts as never seen.
    /// </summary>
    static RoomFigures Known<T>(SortedDictionary<T, RoomFigures> all, T of)
        where T : notnull => all.TryGetValue(of, out RoomFigures? known) ? known : all[of] = new();
}
