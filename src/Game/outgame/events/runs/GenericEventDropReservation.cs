using Engine;

/// <summary>
/// A coin of an event that lies on the floor. Until it is picked up or gone, it counts against the day's number of
/// drops.
/// </summary>
public sealed class GenericEventDropReservation : Component
{
    string _event = "",
        _run = "";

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
