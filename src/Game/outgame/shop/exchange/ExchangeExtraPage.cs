using Engine;

/// <summary>In the layout of the exchange: this page has no tab, and stands below another one.</summary>
public sealed class ExchangeExtraPage : Component
{
    public required string page,
        below;
    public required TextRecord title;
}
