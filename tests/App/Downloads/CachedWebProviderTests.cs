using Storvane.Samples.Story;
using Xunit;

namespace Storvane.App.Tests;

public sealed class CachedWebProviderTests
{
    [Fact]
    public async Task APictureIsDownloadedOnce()
    {
        using var town = new Town(fileKey: null);
        var machine = town.Start();
        await machine.SignIn();
        var address = (await machine.Client.DownloadResourcesList()).Single(file => file.Path == Town.Assets[0]).Url;
        var folder = town.Folder("adbanners");
        town.TakeFiles();

        var picture = await Town.Load(new CachedWebProvider(folder), address);
        Assert.Equal(2048, picture!.Length);
        Assert.Equal(picture, await Town.Load(new CachedWebProvider(folder), address));
        Assert.Equal([Town.Assets[0]], town.TakeFiles());
        Assert.Null(await Town.Load(new CachedWebProvider(folder), address + "x"));
        Assert.Null(await Town.Load(new CachedWebProvider { BaseAddress = new("http://127.0.0.1/pictures/") }, address));
        var (start, name) = (address[..address.LastIndexOf('/')], address[(address.LastIndexOf('/') + 1)..]);
        Assert.Equal(picture, await Town.Load(new CachedWebProvider { BaseAddress = new(start) }, name));
    }

    [Fact]
    public async Task ASlowHostIsLeftAloneForAWhile()
    {
        using var town = new Town();
        town.Service.Fault = ServiceFault.Parse("silence 1");
        var pictures = new CachedWebProvider { Patience = TimeSpan.FromMilliseconds(50) };
        Assert.Null(await Town.Load(pictures, new Uri(town.Service.Address, "files/one.png").ToString()));
        var asked = false;
        town.Service.OnRequest = _ => asked = true;
        Assert.Null(await Town.Load(pictures, new Uri(town.Service.Address, "files/two.png").ToString()));
        Assert.False(asked);
    }
}
