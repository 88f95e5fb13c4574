using System.Net;
using System.Text;
using Engine;
using Microsoft.AspNetCore.Http;

namespace Server;

/// <summary>Shows players in their browser what they agree to.</summary>
sealed class HousePages(Content content)
{
    /// <summary>False when something else is asked.</summary>
    public async Task<bool> TryAnswer(HttpContext context)
    {
        if (!HttpMethods.IsGet(context.Request.Method) || context.Request.Path.Value is not ['/', .. var name] || content.Find<HousePage>(name) is not { } page) return false;
        bool isKorean = (context.Request.Query["language"].ToString() is { Length: > 0 } asked ? asked : context.Request.Headers.AcceptLanguage.ToString()).StartsWith("ko", StringComparison.OrdinalIgnoreCase);
        context.Response.ContentType = "text/html; charset=utf-8";
        context.Response.Headers.ContentSecurityPolicy = "default-src 'none'; style-src 'unsafe-inline'";
        await context.Response.Body.WriteAsync(Encoding.UTF8.GetBytes(Write(isKorean ? page.ko : page.en, isKorean ? "ko" : "en", isKorean ? "en" : "ko", isKorean ? "English" : "한국어")), context.RequestAborted);
        return true;
    }

    static string Write(HousePageText page, string language, string other, string otherName) => $$"""
        <!doctype html>
        <html lang="{{language}}">
        <meta charset="utf-8"><meta name="viewport" content="width=device-width">
        <title>{{WebUtility.HtmlEncode(page.title)}}</title>
        <style>
        body { margin: 0; background: #150c22; font: 1.15rem/1.6 system-ui, sans-serif; color: #3a2348 }
        main { max-width: 38rem; margin: 2rem auto; padding: 1.5rem 2rem; background: #f1ddb0; border: .4rem solid #9c2f5a; border-radius: 1rem }
        a { color: #6a3fc0 }
        </style>
        <main><h1>{{WebUtility.HtmlEncode(page.title)}}</h1>{{string.Concat(page.text.Select(static paragraph => $"<p>{WebUtility.HtmlEncode(paragraph)}</p>"))}}<p><a href="?language={{other}}">{{otherName}}</a></p></main>
        </html>
        """;
}
