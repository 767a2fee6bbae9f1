using System.Net;

namespace Storvane.Samples.Story;

/// <summary>The pages that links and banners open in the reader's browser. Their words are texts such as "PAGE_STORIES_TITLE".</summary>
internal static class Page
{
    public static string Write(ServedLanguage language, string name)
    {
        string Text(string part) => WebUtility.HtmlEncode(language.Texts.GetValueOrDefault($"PAGE_{name}_{part}", ""));
        return $$"""
            <!doctype html>
            <html lang="{{language.Info.Iso}}">
            <meta name="viewport" content="width=device-width">
            <title>{{Text("TITLE")}}</title>
            <style>
              body { max-width: 30em; margin: 20vh auto; padding: 0 1.5em; background: #141a2b; color: #e8e2d4; font: 1.2em/1.7 serif; }
              h1 { color: #f4a64a; font-weight: normal; }
            </style>
            <h1>{{Text("TITLE")}}</h1>
            <p>{{Text("TEXT")}}</p>
            </html>
            """;
    }
}
