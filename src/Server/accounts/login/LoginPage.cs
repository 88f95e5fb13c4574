using System.Globalization;
using System.Net;
using Microsoft.AspNetCore.Http;
using OpenIddict.Abstractions;

namespace Server;

/// <summary>
/// The guest book: one page for names that it knows, one for new ones. It has no script, so it can't be given a foreign
/// one.
/// </summary>
sealed class LoginPage(OpenIddictRequest asked, DateTimeOffset now, Words words)
{
    /// <summary>What a player may wish for on the page.</summary>
    public const string Enter = "enter",
        Make = "make",
        Known = "known",
        Cancel = "cancel";

    /// <summary>After that the page would lead nowhere, and says so.</summary>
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
            {{Style}}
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

    /// <summary>False for a word whose time no calendar has.</summary>
    public static bool Holds(string? word)
    {
        long? end = EndOf(word);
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
        // No "form-action": browsers apply it to where the answer leads, and that is the game.
        response.Headers.ContentSecurityPolicy =
            "default-src 'none'; style-src 'unsafe-inline'; font-src 'self'; frame-ancestors 'none'; base-uri 'none'";
        response.Headers["Referrer-Policy"] = "same-origin";
    }

    /// <summary>The form brings back what was asked: the library reads a sent form and not the address.</summary>
    string HiddenFields =>
        string.Concat(
            asked
                .GetParameters()
                .Where(static one => !_own.Contains(one.Key))
                .Select(static one =>
                    $"<input type=\"hidden\" name=\"{Safe(one.Key)}\" value=\"{Safe((string?)one.Value)}\">"
                )
        );

    /// <summary>Whether the player needn't type his name again.</summary>
    bool IsNamed(LoginAnswer? problem) =>
        !string.IsNullOrEmpty((string?)asked["name"]) && problem is not (LoginAnswer.Taken or LoginAnswer.UnfitName);

    string Style =>
        $$"""
            @font-face{font-family:title;src:url(/login/{{words.Font ?? "title"}}.ttf)}
            @font-face{font-family:text;src:url(/login/{{words.Font ?? "text"}}.ttf)}
            {{LoginStyle.Castle}}
            form,.late{grid-area:2/1;display:grid;grid-template-columns:minmax(0,1fr);align-content:start;gap:16px}
            form,.late{{{LoginStyle.Page}}}
            form{animation:go 0s {{LeftSeconds}}s forwards}
            .late{visibility:hidden;align-content:center;text-align:center;animation:come 0s {{LeftSeconds}}s forwards}
            @keyframes go{to{visibility:hidden} }@keyframes come{to{visibility:visible} }
            label{display:grid;gap:6px}small{font-size:16px;color:#7a5a6a}
            input{width:100%;font:inherit;color:inherit;padding:12px 14px}
            input{background:#fff8e0;border:4px solid #2a1838;border-radius:12px}
            input:focus{outline:4px solid #8b58ec}
            button{font:26px title,sans-serif;color:#3a2348;padding:12px;cursor:pointer}
            button{background:linear-gradient(#fff3a8 12%,#ffc63d 12% 86%,#dd7f28 86%)}
            button{border:4px solid #2a1838;border-radius:14px}
            button:active{translate:0 4px}
            .other{color:#fff6e0;font-size:22px;paint-order:stroke;-webkit-text-stroke:4px #2a1838}
            .other{background:linear-gradient(#d0aaff 10%,#8b58ec 10% 86%,#5834a6 86%)}
            .back{font:18px text,sans-serif;background:none;border:0}
            p,small[role]{margin:0;padding:10px 14px;color:#3a2348;background:#fff8e0}
            p,small[role]{border-left:8px solid #a8264f;border-radius:8px}
            """;

    /// <summary>The word that the game has brought says until when it holds, which is the same for all.</summary>
    int LeftSeconds =>
        EndOf((string?)asked["nonce"]) is { } end
            ? (int)
                Math.Clamp(
                    (DateTimeOffset.FromUnixTimeSeconds(end) - now - LoginProofs.LongestWay + _gameWaits).TotalSeconds,
                    0,
                    _gameWaits.TotalSeconds
                )
            : (int)_gameWaits.TotalSeconds;

    static long? EndOf(string? word) =>
        word?.Split('.')[0] is { } end && long.TryParse(end, CultureInfo.InvariantCulture, out long until)
            ? until
            : null;

    static string Safe(string? text) => WebUtility.HtmlEncode(text ?? "");
}
