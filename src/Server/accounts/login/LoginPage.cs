using System.Globalization;
using System.Net;
using Microsoft.AspNetCore.Http;
using OpenIddict.Abstractions;

namespace Server;

/// <summary>
/// The page on which players sign in with a name and password, or choose new ones. It has no scripts at all, so that
/// browsers can be told to run none.
/// </summary>
sealed class LoginPage(OpenIddictRequest asked, DateTimeOffset now, Words words)
{
    /// <summary>The buttons of the page, as the form names them.</summary>
    public const string Enter = "enter",
        Make = "make",
        Known = "known",
        Cancel = "cancel";

    /// <summary>How long the game waits for the login. After that the page shows that it is too late.</summary>
    static readonly TimeSpan _gameWaits = TimeSpan.FromSeconds(IdentityBeginLoginResponse.WaitSeconds);

    static readonly IReadOnlyList<string> _own = ["name", "password", "wish"];

    public async Task Show(HttpResponse response, LoginAnswer? problem, bool isNew)
    {
        Prepare(response, problem);
        const string IsNext = " autofocus";
        bool isNamed = IsNamed(problem);
        string onName = isNamed ? "" : IsNext,
            onPassword = isNamed ? IsNext : "";
        string title = isNew ? Say("new") : Say("title"),
            wish = isNew ? Make : Enter,
            otherWish = isNew ? Known : Make;
        string name = Safe((string?)asked["name"]),
            nameRule = Hint("name_rule", LoginAnswer.UnfitName),
            passwordRule = Hint("password_rule", LoginAnswer.UnfitPassword),
            password = isNew ? "new-password" : "current-password";
        await response.WriteAsync(
            $$"""
            <!doctype html><html lang="{{words.Language}}">
            <meta charset="utf-8"><meta name="viewport" content="width=device-width">
            <title>{{title}}</title>
            <style>
            {{LoginStyle.Form(words.Font, LeftSeconds)}}
            </style>
            <h1>{{title}}</h1>
            <form method="post" action="/login">{{HiddenFields}}{{Regret(problem)}}
            <label>{{Say("name")}}
            <input name="name" autocomplete="username"{{onName}} required
                maxlength="{{Logins.LongestName}}" value="{{name}}">
            {{nameRule}}</label>
            <label>{{Say("password")}}
            <input name="password" type="password" autocomplete="{{password}}"{{onPassword}} required
             maxlength="{{Logins.LongestPassword}}">
            {{passwordRule}}</label>
            <button name="wish" value="{{wish}}">{{Say(wish)}}</button>
            <button name="wish" value="{{otherWish}}" class="other" formnovalidate>{{Say(otherWish)}}</button>
            <button name="wish" value="{{Cancel}}" class="back" formnovalidate>{{Say("back")}}</button>
            </form><div class="late">{{Say("late")}}</div></html>
            """,
            response.HttpContext.RequestAborted
        );

        string Hint(string text, LoginAnswer missing) =>
            isNew ? $"<small{(problem == missing ? " role=alert" : "")}>{Say(text)}</small>" : "";
    }

    /// <summary>
    /// Whether the time in the game's nonce can be a date at all. Without one there is nothing to check.
    /// </summary>
    public static bool HasPossibleEnd(string? nonce)
    {
        long? end = EndOf(nonce);
        return end is null || (end >= 0 && end <= DateTimeOffset.MaxValue.ToUnixTimeSeconds());
    }

    string Regret(LoginAnswer? problem) =>
        problem switch
        {
            LoginAnswer.Wrong => $"<p role=alert>{Say("wrong")}</p>",
            LoginAnswer.Pause => $"<p role=alert>{Say("pause")}</p>",
            LoginAnswer.Taken => $"<p role=alert>{Say("taken")}</p>",
            _ => "",
        };

    string Say(string text) => Safe(words["page.login." + text]);

    static void Prepare(HttpResponse response, LoginAnswer? problem)
    {
        response.StatusCode =
            problem == LoginAnswer.Pause ? StatusCodes.Status429TooManyRequests : StatusCodes.Status200OK;
        response.ContentType = "text/html; charset=utf-8";
        response.Headers.CacheControl = "no-store";
        // There is no "form-action", because browsers also apply it to the redirect that leads back to the game.
        response.Headers.ContentSecurityPolicy =
            "default-src 'none'; style-src 'unsafe-inline'; font-src 'self'; frame-ancestors 'none'; base-uri 'none'";
        response.Headers["Referrer-Policy"] = "same-origin";
    }

    /// <summary>
    /// Repeats the parameters of the game's request in the form: the library reads them only from there when the form
    /// is sent.
    /// </summary>
    string HiddenFields =>
        string.Concat(
            asked
                .GetParameters()
                .Where(static one => !_own.Contains(one.Key))
                .Select(static one =>
                    $"<input type=\"hidden\" name=\"{Safe(one.Key)}\" value=\"{Safe((string?)one.Value)}\">"
                )
        );

    /// <summary>Whether the name is filled in already and can stay as it is.</summary>
    bool IsNamed(LoginAnswer? problem) =>
        !string.IsNullOrEmpty((string?)asked["name"]) && problem is not (LoginAnswer.Taken or LoginAnswer.UnfitName);

    /// <summary>
    /// How many seconds the game will still wait. This follows from the end time in the nonce, so it is right on a
    /// reloaded page too.
    /// </summary>
    int LeftSeconds =>
        EndOf((string?)asked["nonce"]) is { } end
            ? (int)
                Math.Clamp(
                    (DateTimeOffset.FromUnixTimeSeconds(end) - now - LoginProofs.LongestWay + _gameWaits).TotalSeconds,
                    0,
                    _gameWaits.TotalSeconds
                )
            : (int)_gameWaits.TotalSeconds;

    static long? EndOf(string? nonce) =>
        nonce?.Split('.')[0] is { } end && long.TryParse(end, CultureInfo.InvariantCulture, out long until)
            ? until
            : null;

    static string Safe(string? text) => WebUtility.HtmlEncode(text ?? "");
}
