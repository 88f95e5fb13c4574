/// <summary>
/// Knows the guests of the camp. Each subject sets its own whenever they change:
/// `Game.Own&lt;CampGuestList&gt;().Set(kind, guests)`.
/// </summary>
public sealed class CampGuestList
{
    /// <summary>There is no room for the doors of more summons.</summary>
    const int MostSummons = 5;

    readonly SortedDictionary<CampGuest.Kind, IReadOnlyList<CampGuest>> _guests = [];

    public event Action? Changed;

    public void Set(CampGuest.Kind subject, IReadOnlyList<CampGuest> guests)
    {
        _guests[subject] = guests;
        Changed?.Invoke();
    }

    /// <summary>The guests that this player may see now.</summary>
    public List<CampGuest> Present(long nowUtcMs)
    {
        List<CampGuest> present = [];
        foreach ((CampGuest.Kind subject, IReadOnlyList<CampGuest> guests) in _guests)
            if (IsUnlocked(subject))
                present.AddRange(
                    guests
                        .Where(guest => !guest.HasEnded(nowUtcMs))
                        .Take(subject == CampGuest.Kind.Summon ? MostSummons : int.MaxValue)
                );
        return present;
    }

    static bool IsUnlocked(CampGuest.Kind subject) =>
        subject switch
        {
            CampGuest.Kind.Raid => CampUnlocks.ShouldShowStage3ContentUnlockElement(),
            CampGuest.Kind.Offer => CampUnlocks.ShouldShowEssentials(),
            _ => CampUnlocks.ShouldShowLateCampElements(),
        };
}
