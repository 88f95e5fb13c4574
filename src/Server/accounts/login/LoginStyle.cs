namespace Server;

/// <summary>How the pages look on which a player signs in. The last one comes from the game itself.</summary>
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

    /// <summary>The look of whatever stands on the page of the book.</summary>
    public const string Page =
        "width:min(440px,100vw - 48px);padding:44px 36px;background:"
        + "linear-gradient(135deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(225deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(45deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(315deg,#ffc63d 26px,#2a1838 26px 30px,#0000 30px),"
        + "linear-gradient(90deg,#f3dfb4 82%,#c8a078);"
        + "border:4px solid #2a1838;border-radius:16px;"
        + "box-shadow:0 0 0 10px #9c2f5c,0 0 0 14px #2a1838,0 14px 0 12px #150c22";
}
