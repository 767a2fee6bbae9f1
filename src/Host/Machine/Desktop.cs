using SDL;
using static SDL.SDL3;

namespace Storvane.Host;

/// <summary>The reader's desktop: the clipboard, the browser and the keyboard focus.</summary>
public static unsafe class Desktop
{
    public static string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>Whether what the reader types comes to this program.</summary>
    public static bool HasFocus => SDL_GetKeyboardFocus() != null;

    /// <summary>Opens an absolute http or https address in the browser; others are refused.</summary>
    public static bool OpenAddress(string? address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttp && uri.Scheme != Uri.UriSchemeHttps)
        {
            Log.Warn("An address that isn't a web address was not opened");
            return false;
        }
        return Open(uri.AbsoluteUri);
    }

    /// <summary>Opens an address that belongs to another application. It must be one of our own, never one from outside.</summary>
    public static bool OpenAppLink(string address) => Open(address);

    /// <summary>Shows an error that ends the program, in the system's message box and on standard error.</summary>
    public static void TellLastWords(string message)
    {
        Console.Error.WriteLine(message);
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Storvane", message, null);
    }

    private static bool Open(string address)
    {
        if (SDL_OpenURL(address))
            return true;
        Log.Warn($"An address can't be opened: {SDL_GetError()}");
        return false;
    }
}
