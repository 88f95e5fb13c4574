namespace OutGame.Boot;

/// <summary>Somebody wants to know whether the terms are agreed to.</summary>
/// <param name="source">Who asks, for the log.</param>
/// <param name="appVersion">Stands for the version of the terms where nobody knows that.</param>
/// <param name="deferServerSubmit">There is no account yet, so the server is told later.</param>
public readonly struct TermsGateRequest(string source, string appVersion, bool deferServerSubmit)
{
    public string Source { get; } = source;
    public string AppVersion { get; } = appVersion;
    public bool DeferServerSubmit { get; } = deferServerSubmit;
}
