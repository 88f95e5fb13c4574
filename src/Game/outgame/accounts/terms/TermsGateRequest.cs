namespace OutGame.Boot;

/// <summary>The question whether the terms are accepted.</summary>
/// <param name="source">Who asks, for the log.</param>
/// <param name="appVersion">Stands in for the version of the terms when that isn't known.</param>
/// <param name="deferServerSubmit">There is no account yet, so the server is told later.</param>
public readonly struct TermsGateRequest(string source, string appVersion, bool deferServerSubmit)
{
    public string Source { get; } = source;
    public string AppVersion { get; } = appVersion;
    public bool DeferServerSubmit { get; } = deferServerSubmit;
}
