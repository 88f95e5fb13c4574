/*
 * Fetches the gate's document with one GET request and turns it into a StartupGateResult.
 * FetchAsync wraps Fetch and makes a failed result of any exception. Fetch checks the address, the
 * status, the length and the JSON in that order, and the first that fails decides the reason. A
 * readable document first hands over its content policy, and then MapDto decides between
 * maintenance, a forced update and a pass.
 */
using System.Globalization;
using System.Text;
using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Asks once whether the game may start. It needs no account, and each failure is an answer too.</summary>
public sealed class PublicStartupGateClient(
    string endpointUrl,
    string? platform = null,
    string? appVersion = null,
    string? locale = null
)
{
    const string NoAddress = "앱 상태 확인 주소가 설정되지 않았습니다.",
        NoAnswer = "앱 상태를 확인하지 못했습니다. 잠시 후 다시 시도해주세요.",
        TooLong = "The document is too long.";
    /// <summary>
    /// 262144 bytes, counted as UTF-8 and not as characters: a Korean syllable counts as three.
    /// </summary>
    const int LongestDocument = 256 * 1024;

    static readonly TimeSpan _timeout = TimeSpan.FromSeconds(5);

    readonly string _platform = string.IsNullOrWhiteSpace(platform) ? PlatformName : platform;
    readonly string _appVersion = string.IsNullOrWhiteSpace(appVersion) ? Application.Version : appVersion;
    readonly string _locale = string.IsNullOrWhiteSpace(locale) ? SystemLanguage : locale;

    static string PlatformName =>
        OperatingSystem.IsAndroid() ? "Android"
        : OperatingSystem.IsIOS() ? "IPhonePlayer"
        : OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "MacOS"
        : "Linux";

    /// <summary>
    /// Gives the language without its region, by its English name: ko-KR becomes ko and then
    /// "Korean". The invariant culture has an empty name and gives "English".
    /// </summary>
    static string SystemLanguage =>
        CultureInfo.CurrentUICulture is { Name.Length: > 0 } system
            ? CultureInfo.GetCultureInfo(system.TwoLetterISOLanguageName).EnglishName
            : "English";

    /// <summary>Never throws, so that no mistake on the way keeps a player out.</summary>
    public async Task<StartupGateResult> FetchAsync()
    {
        try
        {
            // Awaited inside the try. Returning the task itself would let its exceptions pass the
            // catch.
            return await Fetch();
        }
        catch (Exception problem)
        {
            Log.Warning($"[StartupGate] {problem.GetType().Name}: {problem.Message}");
            return StartupGateResult.FailedTransient(problem.Message, StartupGateFailureReason.Unknown);
        }
    }

    async Task<StartupGateResult> Fetch()
    {
        // Comes before every early return, so that it has also run when the address is missing or
        // the request fails.
        RunContentPolicyRuntimeService.InitializeFromLastKnownGood();
        if (string.IsNullOrWhiteSpace(endpointUrl))
            return StartupGateResult.FailedTransient(NoAddress, StartupGateFailureReason.MissingEndpoint);
        // Request is passed as a method, so the connection builds the message when it calls it.
        ServerReply reply = await Game.Of<ServerConnection>().Send(Request, _timeout, CancellationToken.None);
        if (reply.Status is < 200 or > 299)
            return StartupGateResult.FailedTransient(NoAnswer, StartupGateFailureReason.NetworkFailed);
        if (Encoding.UTF8.GetByteCount(reply.Text) > LongestDocument)
            return StartupGateResult.FailedTransient(TooLong, StartupGateFailureReason.InvalidResponse);
        if (StartupGateText.TryParseDto(reply.Text, out string error) is not { } document)
            return StartupGateResult.FailedTransient(error, StartupGateFailureReason.InvalidResponse);
        // Applied before the decision, so a document that blocks the player still delivers its
        // policy.
        RunContentPolicyRuntimeService.TryApplyDto(document.runContentPolicy);
        return MapDto(document);
    }

    HttpRequestMessage Request()
    {
        var request = new HttpRequestMessage(HttpMethod.Get, BuildUrl());
        request.Headers.TryAddWithoutValidation("Accept", "application/json");
        request.Headers.TryAddWithoutValidation("Accept-Language", _locale);
        request.Headers.TryAddWithoutValidation("X-Language", _locale);
        return request;
    }

    /// <summary>
    /// An address that already has a query is continued with '&amp;': "gate.json" gets
    /// "?platform=...", "gate.json?a=1" gets "&amp;platform=...". The values are escaped, since a
    /// name or version may hold characters with a meaning in a query.
    /// </summary>
    string BuildUrl() =>
        $"{endpointUrl}{(endpointUrl.Contains('?') ? '&' : '?')}platform={Uri.EscapeDataString(_platform)}"
        + $"&appVersion={Uri.EscapeDataString(_appVersion)}&language={Uri.EscapeDataString(_locale)}";

    /// <summary>
    /// Maintenance is tested first and wins when the document also forces an update. The general
    /// title and message go before the special ones, and the choice is written into the document,
    /// where StartupGateResult reads it.
    /// </summary>
    StartupGateResult MapDto(StartupGateDto document)
    {
        if (document.maintenance)
        {
            document.title = FirstWritten(document.title, document.maintenanceTitle);
            document.message = FirstWritten(document.message, document.maintenanceMessage);
            return StartupGateResult.BlockedByMaintenance(document);
        }
        // Either the flag or a version below the minimum is enough to block.
        if (!document.forceUpdate && !IsTooOld(_appVersion, document.minimumVersion))
            return StartupGateResult.Passed(document);
        document.title = FirstWritten(document.title, document.forceUpdateTitle);
        document.message = FirstWritten(document.message, document.forceUpdateMessage);
        return StartupGateResult.BlockedByForceUpdate(document);
    }

    /// <summary>
    /// A blank minimum blocks nobody, and a version equal to the minimum passes.
    /// </summary>
    static bool IsTooOld(string appVersion, string? minimumVersion) =>
        !string.IsNullOrWhiteSpace(minimumVersion) && StartupGateVersions.Compare(appVersion, minimumVersion) < 0;

    /// <summary>
    /// The second text is returned unchecked, so the outcome can still be null or blank.
    /// </summary>
    static string? FirstWritten(string? text, string? other) => string.IsNullOrWhiteSpace(text) ? other : text;
}
