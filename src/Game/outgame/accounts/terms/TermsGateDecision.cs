namespace OutGame.Boot;

/// <summary>Whether somebody has agreed to the terms.</summary>
public enum TermsGateDecision
{
    Accepted,
    Declined,

    /// <summary>Nobody could be asked.</summary>
    Deferred,
}
