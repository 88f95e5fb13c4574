using Engine;

/// <summary>
/// What the player wants of the hero: a <see cref="BufferedIntent"/>, which the hero does from where he stands, or an
/// <see cref="Errand"/>, for which he goes by himself. One is also made only to find out where it would lead, so making
/// it changes nothing.
/// </summary>
interface IWish
{
    /// <summary>
    /// The cell to which it leads the hero from there, whoever stands on it; null for whatever leaves him where he is,
    /// as a blow does. If that cell is safe, blows spare the hero for as long as he can't go there yet
    /// (<see cref="Flight"/>). So a cell to which he won't go would make him invulnerable.
    /// </summary>
    Grid? LeadsTo(Grid from);

    /// <summary>Lets the hero do it, if he listens.</summary>
    void TakeBy(Wishes wishes);
}
