namespace OutGame.Ads;

/// <summary>Is told what becomes of an advertisement, in whatever order.</summary>
public interface IAdViewer
{
    /// <summary>Only by a banner.</summary>
    void Loaded() { }
    void Opened();

    /// <summary>The advertisement was watched to its end.</summary>
    void Rewarded() { }
    void Closed();
    void Failed(string problem);
    void Paid(AdValue value);
}

/// <summary>What somebody has paid for showing it.</summary>
/// <param name="Precision">How sure that is.</param>
public sealed record AdValue(long Micros, string Currency, string Precision);
