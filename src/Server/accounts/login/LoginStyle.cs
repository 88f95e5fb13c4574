namespace Server;

/// <summary>
/// The shared styles of the pages that players see while they sign in. The last of these pages comes from the game
/// itself.
/// </summary>
public static class LoginStyle
{
    public const string Castle = """
        *{box-sizing:border-box}
        body{margin:0;min-height:100vh;display:grid;place-content:center;gap:24px;padding:24px}
        body{font:20px text,sans-serif;color:#3a2348}
        body{background:radial-gradient(circle at 50% 20%,#4a4272,#231a3c 45%,#150c22)}
        h1{margin:0;text-align:center;font:44px title,sans-serif;color:#fff6e0}
        h1{paint-order:stroke;-webkit-text-stroke:8px #2a1838}
        """;

    /// <summary>The style of the book's page, which holds the form or a message.</summary>
    public const string Page =
        "width:min(440px,100vw - 48px);padding:44px 36px;background:"
        + "linear-gradient(135deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(225deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(45deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(315deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(90deg,#f3dfb4 82%,#c8a078);"
        + "border:4px solid #2a1838;border-radius:16px;"
        + "box-shadow:0 0 0 10px #9c2f5c,0 0 0 14px #2a1838,0 14px 0 12px #150c22";

    /// <summary>
    /// The styles of the form with a name and a password. Since the page has no scripts, an animation replaces the form
    /// by a message as soon as the game has stopped waiting.
    /// </summary>
    /// <param name="font">The one font of the page's language; null for those of the game.</param>
    /// <param name="leftSeconds">How long the game will still wait.</param>
    internal static string Form(string? font, int leftSeconds) =>
        $$"""
            @font-face{font-family:title;src:url(/login/{{font ?? "title"}}.ttf)}
            @font-face{font-family:text;src:url(/login/{{font ?? "text"}}.ttf)}
            {{Castle}}
            form,.late{grid-area:2/1;display:grid;grid-template-columns:minmax(0,1fr);align-content:start;gap:16px}
            form,.late{{{Page}}}
            form{animation:go 0s {{leftSeconds}}s forwards}
            .late{visibility:hidden;align-content:center;text-align:center;animation:come 0s {{leftSeconds}}s forwards}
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
}
