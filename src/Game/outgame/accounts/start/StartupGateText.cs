using System.Reflection;
using Engine;

namespace OutGame.Boot;

/// <summary>
/// Reads the gate's document. It may come bare, inside an envelope, or as an error, and only the names of its keys tell
/// which of them it is.
/// </summary>
static class StartupGateText
{
    const string Empty = "앱 상태 응답이 비어 있습니다.",
        Unreadable = "앱 상태 응답을 해석하지 못했습니다.";

    /// <summary>The names of the document's fields.</summary>
    static readonly IReadOnlyList<string> _keys =
    [
        .. typeof(StartupGateDto)
            .GetFields(BindingFlags.Public | BindingFlags.Instance)
            .Select(static field => field.Name),
    ];

    /// <summary>Null when the body holds no document. Then the error says what was there.</summary>
    public static StartupGateDto? TryParseDto(string body, out string error)
    {
        error = "";
        if (string.IsNullOrWhiteSpace(body))
        {
            error = Empty;
            return null;
        }
        bool hasItsKeys = _keys.Any(key => ContainsJsonKey(body, key)),
            isInEnvelope = ContainsJsonKey(body, "success") && ContainsJsonKey(body, "data");
        StartupGateDto? document = Read<StartupGateDto>(body, out string? problem);
        if (hasItsKeys && !isInEnvelope && document is not null)
            return document;
        StartupGateApiEnvelope? envelope = Read<StartupGateApiEnvelope>(body, out _);
        if (hasItsKeys && envelope?.data is { } data)
            return data;
        string? refusal = Read<StartupGateErrorResponse>(body, out _)?.message;
        error = Array.Find([refusal, envelope?.message, problem], static text => !string.IsNullOrWhiteSpace(text))
            ?? Unreadable;
        return null;
    }

    static bool ContainsJsonKey(string body, string key) =>
        body.Contains($"\"{key}\"", StringComparison.OrdinalIgnoreCase);

    static T? Read<T>(string body, out string? problem)
        where T : class
    {
        problem = null;
        try
        {
            return Game.Own<WireJson>().Read<T>(body);
        }
        catch (WireJsonException failure)
        {
            problem = failure.Message;
            return null;
        }
    }
}
