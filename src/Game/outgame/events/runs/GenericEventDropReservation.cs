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

    protected override void Disabled() => Game.Own<Lying>().All.Remove(this);

    sealed class Lying
    {
        public HashSet<GenericEventDropReservation> All { get; } = [];
    }
}
