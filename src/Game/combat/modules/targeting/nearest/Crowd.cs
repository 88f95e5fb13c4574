using System.Buffers;
using System.Numerics;
using Engine;

/// <summary>
/// The foes in a square of cells around somebody, the nearest first. Its array is borrowed from a pool, so it must be
/// disposed of.
/// </summary>
public readonly struct Crowd : IDisposable
{
    readonly (Character Who, int Distance)[] _all;

    /// <param name="onlyFighting">Leaves out enemies that nobody can fight yet.</param>
    public Crowd(Character middle, int range, bool onlyFighting, bool shuffleOnSameDistance = false)
        : this(middle.ThisGrid, middle, range, onlyFighting, shuffleOnSameDistance) { }

    /// <param name="cell">The middle of the search. Who stands on it is left out.</param>
    /// <param name="whose">Whose foes to look for. He needn't stand on the cell.</param>
    /// <param name="onlyFighting">Leaves out enemies that nobody can fight yet.</param>
    public Crowd(Grid? cell, Character? whose, int range, bool onlyFighting, bool shuffleOnSameDistance = false)
    {
        _all = ArrayPool<(Character, int)>.Shared.Rent(16);
        if (cell is null || whose?.HealthSystem is not { } own)
            return;
        for (int x = -range; x <= range; x++)
        for (int y = -range; y <= range; y++)
        {
            if (
                (x, y) == (0, 0)
                || GridRepository.Instance.GetGridAt(cell.x + x, cell.y + y)?.GridEntity is not Character who
            )
                continue;
            if (!IsFoe(who, own) || onlyFighting && !CanBeFought(who) || Has(who))
                continue;
            if (Count == _all.Length)
                _all = Grow(_all);
            _all[Count++] = (who, Math.Abs(x) + Math.Abs(y));
        }
        SortByDistance();
        if (shuffleOnSameDistance)
            ShuffleTies();
    }

    public int Count { get; }

    public Character this[int place] => _all[place].Who;

    public static bool IsFoe(Character who, HealthSystem own) =>
        who.HealthSystem is { IsHittable: true } health
        && health.Faction != own.Faction
        // The hero's weapons spare his disciples: they fight for him, and can't be hurt.
        && !(own.Faction == Faction.Player && who is Enemy { IsDisciple: true });

    public static bool CanBeFought(Character who) =>
        who is not Enemy enemy || RoomController.IsEnemyValidCombatTarget(enemy);

    /// <summary>Puts the one at whom the character looks first, among those that are equally near.</summary>
    public void PutAheadFirst(Character middle)
    {
        Vector3 looks = DirUtil.DirectionToVector3(middle.Direction);
        for (int i = 1; i < Count && _all[i].Distance == _all[0].Distance; i++)
            if (Ahead(_all[i].Who) > Ahead(_all[0].Who))
                (_all[0], _all[i]) = (_all[i], _all[0]);

        float Ahead(Character who) => Vector3.Dot(looks, new(who.Object.Position - middle.Object.Position, 0));
    }

    public void Dispose() => ArrayPool<(Character, int)>.Shared.Return(_all, clearArray: true);

    /// <summary>
    /// A large enemy covers several cells, but counts only once: on the first that is found, which may not be his
    /// nearest.
    /// </summary>
    bool Has(Character who)
    {
        for (int i = 0; i < Count; i++)
            if (_all[i].Who == who)
                return true;
        return false;
    }

    /// <summary>Equally near ones stay in the order in which they were found.</summary>
    void SortByDistance()
    {
        for (int next = 1; next < Count; next++)
        {
            (Character Who, int Distance) moved = _all[next];
            int place = next;
            for (; place > 0 && _all[place - 1].Distance > moved.Distance; place--)
                _all[place] = _all[place - 1];
            _all[place] = moved;
        }
    }

    void ShuffleTies()
    {
        IChance chance = Game.Of<IChance>();
        for (int place = 0, end = 0; place < Count; place++)
        {
            while (end < Count && _all[end].Distance == _all[place].Distance)
                end++;
            int other = chance.Next(place, end);
            (_all[place], _all[other]) = (_all[other], _all[place]);
        }
    }

    static (Character, int)[] Grow((Character, int)[] full)
    {
        (Character, int)[] larger = ArrayPool<(Character, int)>.Shared.Rent(full.Length * 2);
        full.CopyTo(larger, 0);
        ArrayPool<(Character, int)>.Shared.Return(full, clearArray: true);
        return larger;
    }
}
