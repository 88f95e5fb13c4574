/// <summary>
/// How far an entry into a special mode is. Once the server has paid its reward or given back its price, it is
/// forgotten.
/// </summary>
public enum EntryState
{
    /// <summary>
    /// Its run hasn't begun. The server may have taken the price, so the player's next wish for the same entry uses
    /// this one. Any other wish gives it back.
    /// </summary>
    Wished,

    /// <summary>Its run is played. After a stop of the game it can go on, or the price is given back.</summary>
    Playing,

    /// <summary>The server was asked to give back the price, and is asked again until it has answered.</summary>
    GoingBack,

    /// <summary>
    /// The server owes a reward, and is asked again until it has answered. A challenge that has passed a checkpoint may
    /// still go on, and the server is asked when it is over.
    /// </summary>
    Owed,
}
