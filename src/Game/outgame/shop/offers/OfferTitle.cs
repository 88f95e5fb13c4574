using Engine;

/// <summary>
/// What a package is called in the game's own languages, whatever its server says. It has the package's name.
/// </summary>
[Folder("offers", Many = true)]
public sealed class OfferTitle : ContentRecord
{
    public required TextRecord title;
}
