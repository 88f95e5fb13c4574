using Engine;

/// <summary>
/// Marks a coin of an event that lies on the floor. Until it is picked up or gone, it already counts towards the day's
/// limit, so that no more coins drop than the player may collect.
/// </summary>
public sealed class GenericEventDropReservation : Component
{
    string _event = "",
        _run = "";

    /// <param name="coin">It lies on the floor from now on.</param>
    public static void Reserve(SceneObject coin, string eventKey, string runKey) =>
        (coin.Get<GenericEventDropReservation>() ?? coin.Add(new GenericEventDropReservation())).Bind(eventKey, runKey);

    public void Bind(string eventKey, string runKey)
    {
        _event = eventKey;
        _run = runKey;
        Game.Own<Lying>().All.Add(this);
    }

    public static int Count(string eventKey, string runKey) =>
        Game.Own<Lying>().All.Count(one => one._event == eventKey && one._run == runKey);

    /// <summary>Limits a drop to what the player may still collect today.</summary>
    /// <param name="room">How many more count today, with those that lie on the floor.</param>
    public static int Clamp(int requested, long room, string eventKey, string runKey) =>
        (int)Math.Max(0, Math.Min(requested, room - Count(eventKey, runKey)));

    protected override void Disabled() => Game.Own<Lying>().All.Remove(this);

    sealed class Lying
    {
        public HashSet<GenericEventDropReservation> All { get; } = [];
    }
}
