using System.Text.RegularExpressions;
using Engine;

namespace OutGame.Boot;

/// <summary>
/// Reads the gate's document, which comes bare, wrapped, or as an error. Which of them it is, the names of its keys
/// decide.
/// </summary>
static partial class StartupGateText
{
    const string Empty = "앱 상태 응답이 비어 있습니다.",
        Unreadable = "앱 상태 응답을 해석하지 못했습니다.";

    /// <summary>Null when the body holds no document. Then the error says what was there.</summary>
    public static StartupGateDto? TryParseDto(string body, out string error)
    {
        error = Empty;
        if (string.IsNullOrWhiteSpace(body))
            return null;
        error = "";
        bool looksLikeOne = Keys().IsMatch(body),
            isWrapped = ContainsJsonKey(body, "success") && ContainsJsonKey(body, "data");
        StartupGateDto? document = Read<StartupGateDto>(body, ref error);
        if (looksLikeOne && !isWrapped && document is not null)
            return document;
        string ignored = "";
        StartupGateApiEnvelope? envelope = Read<StartupGateApiEnvelope>(body, ref ignored);
        if (looksLikeOne && envelope?.data is { } data)
            return data;
        if (!string.IsNullOrWhiteSpace(envelope?.message))
            error = envelope.message;
        if (Read<StartupGateErrorResponse>(body, ref ignored)?.message is { } told && !string.IsNullOrWhiteSpace(told))
            error = told;
        if (string.IsNullOrWhiteSpace(error))
            error = Unreadable;
        return null;
    }

    static bool ContainsJsonKey(string body, string key) =>
        body.Contains($"\"{key}\"", StringComparison.OrdinalIgnoreCase);

    static T? Read<T>(string body, ref string error)
        where T : class
    {
        try
        {
            return Game.Own<WireJson>().Read<T>(body);
        }
        catch (WireJsonException problem)
        {
            error = problem.Message;
            return null;
        }
    }

    [GeneratedRegex(
        "\"(enabled|forceUpdate|minimumVersion|latestVersion|maintenance|title|message|maintenanceTitle|"
            + "maintenanceMessage|forceUpdateTitle|forceUpdateMessage|androidStoreUrl|iosStoreUrl|storeUrl|"
            + "retryAfterSeconds|recommendedVersion|recommendedUpdateTitle|recommendedUpdateMessage|"
            + "runtimeRevision|forceRestartRevision|runtimeRestartTitle|runtimeRestartMessage|runtimeRestartMode|"
            + "runContentPolicy)\"",
        RegexOptions.IgnoreCase
    )]
    private static partial Regex Keys();
}
