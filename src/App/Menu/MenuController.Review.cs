using Storvane.Player;

namespace Storvane.App;

/// <summary>Asks the reader to rate the application.</summary>
public sealed partial class MenuController
{
    private const int ReviewPause = 7 * 24 * 60 * 60;
    private const int PerfectReviewPause = 9 * ReviewPause;

    /// <summary>Asks now and then for a review; the answer is the number of stars, 0 for none.</summary>
    public async Task<int> ShowReview()
    {
        var now = UnixNow;
        var elapsed = now - Settings.lastAskedForReviewTime;
        Settings.lastAskedForReviewTime = now;
        Settings.userReviewedAsPerfect &= elapsed <= PerfectReviewPause;
        SettingsChanged(Settings);
        if (elapsed < ReviewPause || Settings.userReviewedAsPerfect)
            return 0;

        var stars = await _view.Modal.ShowReview();
        if (stars > 0)
            _analytics?.TrackReview(stars);
        if (stars == ModalReview.Most)
        {
            Settings.userReviewedAsPerfect = true;
            SettingsChanged(Settings);
            OpenUrl(_links?.StoreUrl);
        }
        else if (stars > 0)
        {
            await ShowMessage(null, new LocalizedText("REVIEW_THANK_YOU_MESSAGE"));
        }
        return stars;
    }
}
