/// <summary>What a device has of a <see cref="ReadyThing"/> when two saves meet.</summary>
public enum ReadyState
{
    /// <summary>Nothing lies ready: it is used up, or a run is using it up now.</summary>
    None,

    /// <summary>Both devices have had it.</summary>
    Shared,

    /// <summary>It was bought on this device, and the other one hasn't had it.</summary>
    New,
}
