namespace OutGame.Ads;

/// <summary>Hears what becomes of an advertisement, in whatever order.</summary>
public interface IAdViewer
{
    /// <summary>Only a banner says this.</summary>
    void Loaded() { }
    void Opened();

    /// <summary>The advertisement was watched to its end.</summary>
    void Rewarded() { }
    void Closed();
    void Failed(string problem);
    void Paid(AdValue value);
}

/// <summary>What showing an advertisement has earned.</summary>
/// <param name="Precision">How sure the amount is, in the network's own word.</param>
public sealed record AdValue(long Micros, string Currency, string Precision);
