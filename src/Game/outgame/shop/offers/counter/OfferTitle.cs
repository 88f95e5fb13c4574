using Engine;

/// <summary>
/// A package's title in the game's own languages, which counts more than the server's. The record is named after the
/// package's id.
/// </summary>
[Folder("offers", Many = true)]
public sealed class OfferTitle : ContentRecord
{
    public required TextRecord title;
}
